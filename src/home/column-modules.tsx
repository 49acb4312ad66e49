import { computed, type ReadonlySignal, signal } from '@preact/signals';
import { useCallback } from 'preact/hooks';
import { askList } from 'shell';
import { isOfKind, type PageModule, upToWaterfall, withOneIconGrid } from '../ui/modules/content';
import { type ModuleLook, Modules } from '../ui/modules/modules';
import { needed } from '../ui/waiting/needed';
import { modulesQuestion } from './questions';

/** The column that has so many modules that they come in batches, each up to a waterfall of goods. */
const longColumn = 230;

export interface ModulesForm {
  /** Every column draws all its modules at once. */
  isWhole?: true;
  /** How the modules look, and what the page makes of them before it draws them. */
  look?: ModuleLook;
  arrange?: (modules: PageModule[]) => PageModule[];
}

export interface ColumnModules {
  /** Without modules the column still has its goods. */
  load(): Promise<void>;
  /** Whether there are more of them, so that the column's goods have to wait. */
  isHeldBack: ReadonlySignal<boolean>;
  /** Whether those that are due are drawn. What follows them would only be pushed down before. */
  isDrawn: ReadonlySignal<boolean>;
  /** On the picture of a banner there is room. */
  beginsWithBanner: ReadonlySignal<boolean>;
  /** Draws the next batch, as the shopper comes near the end. */
  more(): void;
  View: () => preact.JSX.Element;
}

/** What the operator has arranged at the top of a column of the home page. */
export function columnModules(
  { id }: { id: number },
  { isWhole, look, arrange = withOneIconGrid }: ModulesForm,
): ColumnModules {
  const modules = needed(() => askList<PageModule>(...modulesQuestion(id)));
  const { answer, isMissing, ask } = modules;
  const batches = signal(Number(id) === longColumn && !isWhole ? 1 : Number.POSITIVE_INFINITY);
  const drawn = computed(() => answer.value && upToWaterfall(answer.value, batches.value));

  const drawnBatches = signal(0);
  const View = () => {
    const due = batches.value;
    const done = useCallback(() => {
      drawnBatches.value = due;
    }, [due]);
    const list = drawn.value && arrange(drawn.value);
    return <Modules list={list} of={modules} place="home" look={look} done={done} />;
  };

  return {
    load: ask,
    isHeldBack: computed(() => drawn.value?.length !== answer.value?.length),
    isDrawn: computed(() => drawnBatches.value === batches.value || isMissing.value),
    beginsWithBanner: computed(() => answer.value?.findIndex(isOfKind(16)) === 0),
    more: () => {
      batches.value += 1;
    },
    View,
  };
}
