/*
 * Shows a document in a frame over the phone, as a dialog that gives back no value.
 */
import { ask } from './dialogs';
import { Icon } from './icons';
import './reader.css';

/** The phone's reader of documents. */
export function read(owner: object, address: string): void {
  // The last callback answers just as the button does.
  ask<void>(
    owner,
    ({ answer }) => (
      <div class="reader">
        <button type="button" class="sheet-close" aria-label="关闭文档" onClick={() => answer()}>
          <Icon name="close" />
        </button>
        <iframe title="document" src={address} />
      </div>
    ),
    ({ answer }) => answer(),
  );
}
