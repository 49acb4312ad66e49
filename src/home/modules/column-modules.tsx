import { type Signal, signal } from '@preact/signals';
import { askModules } from './ask-modules';
import { type PageModule, upToWaterfall, withOneIconGrid } from './content';
import { Modules } from './modules';

/** The column that has so many modules that they come in batches, each up to a waterfall of goods. */
const longColumn = 230;

export interface ColumnModules {
  /** Fetches and draws the modules. Never rejects: without them the column still has its goods. */
  load(): Promise<void>;
  /** Whether nothing is held back any more, so that the column's goods may follow. */
  isComplete: Signal<boolean>;
  /** Draws the next batch, as the shopper comes near the end. */
  more(): void;
  View: () => preact.JSX.Element;
}

/** The outlines of modules that are still to come. */
export const AwaitedModules = () => (
  <div class="modules awaited" role="status" aria-label="正在加载">
    <i />
    <i />
    <i />
  </div>
);

/** What the operator has arranged at the top of a column of the home page. */
export function columnModules({ id }: { id: number }): ColumnModules {
  const drawn = signal<PageModule[] | null>(null);
  const isComplete = signal(false);
  let held: PageModule[] = [];

  async function load(): Promise<void> {
    held = (await askModules<PageModule[]>('common/find_column_css', { id })) ?? [];
    drawNext();
  }

  function drawNext(): void {
    const [next, rest] = id === longColumn ? upToWaterfall(held) : [held, []];
    held = rest;
    drawn.value = [...(drawn.value ?? []), ...next];
    isComplete.value = !held.length;
  }

  /** The end is in sight also while the page is still empty. */
  const more = () => {
    if (drawn.value) drawNext();
  };

  const View = () =>
    drawn.value ? (
      <div class="modules">
        <Modules list={withOneIconGrid(drawn.value)} place="home" />
      </div>
    ) : (
      <AwaitedModules />
    );

  return { load, isComplete, more, View };
}
