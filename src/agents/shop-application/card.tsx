/*
 * Draws a card of the application form from its field descriptions. Questions that the present
 * answers don't call for are dropped first, then neighbouring single pictures are joined, and what
 * remains goes to the control that suits its type or, for a few fields, its name. The controls
 * write straight into the signals in `of.values` or the uploads in `of.pictures`; local state is
 * just whether a chooser is open and a deadline set aside.
 */
import { type Signal, useSignal } from '@preact/signals';
import type { ComponentChild } from 'preact';
import { Choice, Row, Field as TextRow } from '../../ui/forms/form-rows';
import { TextField } from '../../ui/forms/text-field';
import type { Application } from './application';
import { columnsOf, idsIn } from './choices';
import { ColumnChooser, PromiseChooser } from './choosers';
import { type Field, forEver, isAsked, optionsOf, promptsOf } from './form';
import { Option } from './option';
import { Many, Tile } from './pictures';
import { RegionLists } from './region-lists';
import { tickedIn } from './ticks';

/** Questions that belong together. Of two pictures that follow each other each gets half of the width. */
export function Card({ fields, of }: { fields: Field[]; of: Application }) {
  const answers = of.answers();
  // Filtering comes before pairing, so a hidden question never takes part in a pair. With
  // `trademarkType` at '2' the two trademark pictures share a row; at '1' the second isn't asked
  // and the first is drawn alone.
  const asked = fields.filter((field) => isAsked(field, answers));
  const rows: ComponentChild[] = [];
  for (let place = 0; place < asked.length; place += 1) {
    const field = asked[place];
    const next = asked[place + 1];
    if (!field) continue;
    if (next && isPicture(field) && isPicture(next)) {
      rows.push(<Pair key={field.name} fields={[field, next]} of={of} />);
      // The pair has used up two fields; without this extra step its second picture would be drawn
      // again. Of three pictures in a row the third stands alone.
      place += 1;
    } else rows.push(<Question key={field.name} field={field} of={of} />);
  }
  return <section class="form-rows">{rows}</section>;
}

const isPicture = ({ type, multiple }: Field) => type === 'file' && !multiple;

/** Draws one question in the way in which it is answered. */
function Question({ field, of }: { field: Field; of: Application }) {
  const { label, name, type, require: must, keyboard } = field;
  const value = of.values[name];
  const pictures = of.pictures[name];
  // This comes before `value` is looked at: ID card pictures share the name `proxyCard` or
  // `manageCard` with the text question for the number and could be taken for it.
  if (type === 'files') return <IdCard field={field} of={of} />;
  if (pictures && field.multiple) return <Many of={pictures} label={label} must={must} />;
  if (pictures)
    return (
      <Row label={label} must={must}>
        <Tile of={pictures} name={label} />
      </Row>
    );
  // A region answers under three names of its own and not under `name`, so it must be drawn before
  // a missing `value` ends the function.
  if (type === 'select')
    return (
      <Row label={label} must={must} class="region">
        <RegionLists values={of.values} />
      </Row>
    );
  if (!value) return null;
  if (type === 'selectText') return <Chosen field={field} value={value} of={of} />;
  if (type === 'radio')
    return (
      <Row label={label} must={must}>
        {optionsOf(field).map(([option, text]) => (
          <Option
            key={option}
            name={name}
            isOn={value.value === option}
            turn={() => {
              value.value = option;
            }}
          >
            {text}
          </Option>
        ))}
      </Row>
    );
  if (type === 'checkbox')
    return (
      <Row label={label} must={must} class="heading">
        <Option
          label={label}
          isOn={value.value === '1'}
          turn={() => {
            value.value = value.value === '1' ? '0' : '1';
          }}
        />
      </Row>
    );
  if (name === 'merchantName') return <ShopName label={label} value={value} />;
  if (name === 'businessLicenseDeadline') return <Deadline label={label} value={value} />;
  return (
    <TextRow
      label={label}
      must={must}
      text={value}
      placeholder={promptsOf(field)[0]?.[1]}
      inputMode={keyboard}
    />
  );
}

const most = 30;

/** A name that is too long is taken back as a whole, not cut. */
function ShopName({ label, value }: { label: string; value: Signal<string> }) {
  // A refused name leaves the signal as it was, so nothing would redraw the input and its text is
  // put back by hand. With 29 characters accepted, pasting 3 more gives 32, and the field returns
  // to the 29.
  const change = ({ currentTarget: field }: { currentTarget: HTMLInputElement }) => {
    if (field.value.length <= most) value.value = field.value;
    else field.value = value.value;
  };
  return (
    <Row label={label} must>
      <input
        value={value}
        aria-label={label}
        placeholder={`请输入${label}`}
        // What is typed in Latin letters on the way to a Chinese character does not count yet.
        onInput={(event) => event.isComposing || change(event)}
        onCompositionEnd={change}
      />
      <output>
        {value.value.length}/{most}
      </output>
    </Row>
  );
}

/** The last day of a licence, or that it has none. */
function Deadline({ label, value }: { label: string; value: Signal<string> }) {
  const typed = useSignal('');
  const isForEver = value.value === forEver;
  const turn = () => {
    // Swaps the answer with the one set aside, so `typed` is read before it is overwritten. '2030'
    // becomes 长期 while '2030' waits in `typed`, and the next turn brings it back. An answer that
    // starts as 长期 gives way to an empty field.
    const last = isForEver ? typed.value : forEver;
    typed.value = value.value;
    value.value = last;
  };
  return (
    <Row label={label} must>
      {isForEver ? (
        <input disabled aria-label={label} />
      ) : (
        <TextField text={value} label={label} placeholder={`请输入${label}`} />
      )}
      <Option isOn={isForEver} turn={turn}>
        {forEver}
      </Option>
    </Row>
  );
}

/** What is chosen in a panel of its own. Its names come from the mall, and until then their number stands here. */
function Chosen({ field, value, of }: { field: Field; value: Signal<string>; of: Application }) {
  const isOpen = useSignal(false);
  const ids = idsIn(value.value);
  const isColumn = field.name === 'merchantColumn';
  // Numbers that the answer doesn't hold drop out of `names`. If no name is left the row shows a
  // count: '3,7,9' reads 已选3项 until the list is there.
  const names = isColumn
    ? tickedIn(columnsOf(of._paySourceMall.value).answer.value ?? [], ids).map(({ label }) => label)
    : (of.promises.answer.value ?? []).filter(({ id }) => ids.includes(id)).map(({ name }) => name);
  const Chooser = isColumn ? ColumnChooser : PromiseChooser;
  return (
    <>
      <Choice
        label={field.label}
        must={field.require}
        placeholder={`请选择${field.label}`}
        text={names.join() || (ids.length ? `已选${ids.length}项` : '')}
        choose={() => {
          isOpen.value = true;
        }}
      />
      <Chooser isOpen={isOpen} of={of} />
    </>
  );
}

const Pair = ({ fields, of }: { fields: Field[]; of: Application }) => (
  <div class="pair">
    {fields.map(({ name, label, require: must }) => {
      const pictures = of.pictures[name];
      return (
        pictures && (
          <div key={name}>
            <p class={must ? 'label must' : 'label'}>
              <span>{label}</span>
            </p>
            <Tile of={pictures} name={label} />
          </div>
        )
      );
    })}
  </div>
);

/**
 * The order has to match `promptsOf`, which gives the front before the back: `proxyCard` becomes
 * `proxyCardfront` and then `proxyCardback`.
 */
const sides = ['上传正面图', '上传反面图'];

const IdCard = ({ field, of }: { field: Field; of: Application }) => (
  <>
    <p class="label must">
      <span>{field.label}</span>
    </p>
    <div class="pair">
      {promptsOf(field).map(([name], side) => {
        const pictures = of.pictures[name];
        return pictures && <Tile key={name} of={pictures} name={field.label} text={sides[side]} />;
      })}
    </div>
  </>
);
