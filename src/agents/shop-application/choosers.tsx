/*
 * Two sheets in which the member ticks entries of a list that the mall sends. Each opening starts
 * an effect that asks for the list; ticks are kept in local signals and reach the application's
 * answers only on confirming, as numbers joined by commas. The column sheet has two steps, the
 * mall and then its columns, and reads the saved ticks on the way to the second. While a list
 * isn't there, `Coming` takes its place and the button that needs it is disabled.
 */
import './choosers.css';
import { type Signal, useSignal, useSignalEffect } from '@preact/signals';
import { toast } from 'shell';
import { isShown } from '../../catalogue/columns';
import { Sheet } from '../../ui/over/sheet';
import { Missing, type Needed } from '../../ui/waiting/needed';
import type { Application } from './application';
import { columnsOf, idsIn, malls } from './choices';
import { Option } from './option';
import { StepBehind } from './step-behind';
import { tick, tickedIn } from './ticks';

interface Chooser {
  isOpen: Signal<boolean>;
  of: Application;
}

/**
 * Lets the member choose in which mall and in which of its columns his shop publishes. Both count once he confirms them
 * together: the columns of one mall mean nothing in another.
 */
export function ColumnChooser({ isOpen, of: { values, _paySourceMall } }: Chooser) {
  const mall = useSignal('0');
  const ticked = useSignal<number[]>([]);
  const hasMall = useSignal(false);
  const { merchantColumn } = values;
  // The effect must depend on `isOpen` and not on the saved mall, hence `peek`. `confirm` writes
  // that mall while the sheet is still open, and a subscription would run this again and throw the
  // sheet back to its first step.
  useSignalEffect(() => {
    if (!isOpen.value) return;
    mall.value = _paySourceMall.peek();
    hasMall.value = false;
    malls.ask();
  });

  const next = () => {
    // Saved columns count only for the mall they were saved with. If '101,102' was saved for this
    // mall the ticks are 101 and 102; for another mall they start empty. Going back and on again
    // also drops ticks that were not confirmed.
    ticked.value = mall.value === _paySourceMall.value ? idsIn(merchantColumn?.value ?? '') : [];
    hasMall.value = true;
    columnsOf(mall.value).ask();
  };
  const backToMalls = () => {
    hasMall.value = false;
  };
  // `columnsOf` keeps one entry for each mall, so calling it at every drawing finds the same
  // answer that `next` has asked for.
  const columns = columnsOf(mall.value);
  const confirm = () => {
    if (!merchantColumn) return;
    _paySourceMall.value = mall.value;
    // `tickedIn` puts the numbers in the order of the tree, whatever the order of tapping. Ticked
    // departments are sent along with their parts.
    merchantColumn.value = tickedIn(columns.answer.value ?? [], ticked.value)
      .map(({ id }) => id)
      .join();
    isOpen.value = false;
  };

  return (
    <Sheet isOpen={isOpen} title="选择发布栏目" class="from-side">
      {hasMall.value ? (
        <>
          <StepBehind back={backToMalls} />
          {columns.answer.value ? (
            <ul class="columns">
              {columns.answer.value.filter(isShown).flatMap((department) =>
                [department, ...department.children].map(({ id, label }) => (
                  <li key={id} class={id === department.id ? 'department' : undefined}>
                    <Option
                      isOn={ticked.value.includes(id)}
                      turn={() => {
                        // `tick` gets the whole tree, not just the shown part, because a tap can
                        // change the department too: if 1 consists of 11 and 12, and 11 is ticked,
                        // tapping 12 ticks 1 as well.
                        ticked.value = tick(columns.answer.value ?? [], ticked.value, id);
                      }}
                    >
                      {label}
                    </Option>
                  </li>
                )),
              )}
            </ul>
          ) : (
            <Coming of={columns} />
          )}
          <footer class="answers">
            <button type="button" class="button grey soft" onClick={backToMalls}>
              上一步
            </button>
            <button type="button" class="button" disabled={!columns.answer.value} onClick={confirm}>
              确认选择
            </button>
          </footer>
        </>
      ) : (
        <>
          {malls.answer.value ? (
            <ul>
              {malls.answer.value.map(({ id, title }) => (
                <li key={id}>
                  <Option
                    name="mall"
                    isOn={String(id) === mall.value}
                    turn={() => {
                      // The malls come with numeric ids but the choice is kept as text, and both
                      // `isOn` and the comparison in `next` are strict.
                      mall.value = String(id);
                    }}
                  >
                    {title}
                  </Option>
                </li>
              ))}
            </ul>
          ) : (
            <Coming of={malls} />
          )}
          <footer>
            <button type="button" class="button wide" disabled={!malls.answer.value} onClick={next}>
              下一步
            </button>
          </footer>
        </>
      )}
    </Sheet>
  );
}

/** Lets him choose what his shop promises its customers. */
export function PromiseChooser({ isOpen, of: { values, promises } }: Chooser) {
  const ticked = useSignal<number[]>([]);
  const { merchantAttributeId } = values;
  useSignalEffect(() => {
    if (!isOpen.value) return;
    // Reading the saved answer at each opening discards ticks that were left unconfirmed the last
    // time.
    ticked.value = idsIn(merchantAttributeId?.peek() ?? '');
    promises.ask();
  });
  const confirm = () => {
    if (!ticked.value.length) return toast('请选择商户保证', 500);
    if (!merchantAttributeId) return;
    // Filtering the list gives its order, not that of tapping: with 3, 5 and 7 on offer, ticking 7
    // and then 3 saves '3,7'. A saved number that is no longer on offer falls out.
    const chosen = promises.answer.value?.filter(({ id }) => ticked.value.includes(id)) ?? [];
    merchantAttributeId.value = chosen.map(({ id }) => id).join();
    isOpen.value = false;
  };
  const found = promises.answer.value;
  return (
    <Sheet isOpen={isOpen} title="选择商户保证" class="from-side">
      {found ? (
        <ul>
          {found.map(({ id, name }) => (
            <li key={id}>
              <Option
                isOn={ticked.value.includes(id)}
                turn={() => {
                  const others = ticked.value.filter((one) => one !== id);
                  // A shorter `others` means that the entry was ticked, so it goes; otherwise it
                  // is added. From 3 and 7, tapping 7 leaves 3, and tapping 5 gives 3, 7, 5. The
                  // array is always a new one, since a signal doesn't notice a change inside the
                  // old one.
                  ticked.value = others.length < ticked.value.length ? others : [...others, id];
                }}
              >
                {name}
              </Option>
            </li>
          ))}
        </ul>
      ) : (
        <Coming of={promises} />
      )}
      <footer>
        <button type="button" class="button wide" disabled={!found} onClick={confirm}>
          确认选择
        </button>
      </footer>
    </Sheet>
  );
}

const Coming = ({ of }: { of: Needed<unknown> }) => (
  <div class="coming">
    {of.isMissing.value ? <Missing of={of} /> : <i class="spinner" role="status" aria-label="正在加载" />}
  </div>
);
