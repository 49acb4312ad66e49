import './praise.css';
import type { ComponentChild } from 'preact';
import { asMember, type Pending, send } from 'shell';
import { outcome } from '../outcome';

/** What members can praise, as it stands for the one who asks. */
export interface Praised {
  id: number | string;
  /** 1: he has praised it. */
  is_praise: number;
  /** How many have. */
  false_praise: number;
}

/** `find` asks the mall how something stands, and `change` shows what has become of it. */
interface Standing {
  find(id: string): Promise<Praised | undefined>;
  change(now: Praised): void;
}

/**
 * Praises comments (1), or articles and videos (2), and takes the praise back.
 *
 *     const praises = praising(1, { find: findComment, change: keepComment });
 *     <PraiseSwitch of={comment} toggle={praises.toggle} />
 *     ready(() => praises.resume(takePending()));
 */
export const praising = (kind: 1 | 2, standing: Standing) =>
  marking(kind, (way) => `phone/praise/${way}_praise`, standing);

/** The same for what a member has among his favourites, such as videos (3). The mall doesn't say how many have. */
export const keeping = (kind: 3, standing: Standing) =>
  marking(kind, (way) => `phone/user/${way}_favorite`, standing);

function marking(kind: 1 | 2 | 3, pathOf: (way: 'add' | 'delete') => string, { find, change }: Standing) {
  const name = `praise${kind}`;
  const sent = new Set<Praised['id']>();

  function toggle({ id, is_praise, false_praise }: Praised): Promise<void> | undefined {
    if (sent.has(id)) return;
    const wanted = Number(is_praise) === 1 ? 0 : 1;
    return asMember({ name, argument: `${id},${wanted}` }, async () => {
      sent.add(id);
      try {
        const isDone = async () => Number((await find(String(id)))?.is_praise) === wanted;
        await outcome(send(pathOf(wanted ? 'add' : 'delete'), { obj_id: id, obj_type: kind }), {
          find: isDone,
        });
        const count = Number(false_praise) + (wanted ? 1 : -1);
        change({ id, is_praise: wanted, false_praise: Math.max(count, 0) });
      } finally {
        sent.delete(id);
      }
    });
  }

  /** Does what a guest wanted when he had to sign in, unless the member had done it before. */
  async function resume(pending: Pending | null): Promise<void> {
    if (pending?.name !== name) return;
    const [id = '', wanted] = (pending.argument ?? '').split(',');
    const unseen = { id, is_praise: wanted === '1' ? 0 : 1, false_praise: 0 };
    const now = (await find(id)) ?? unseen;
    if (Number(now.is_praise) === Number(wanted)) change(now);
    else await toggle(now);
  }

  return { toggle, resume };
}

/** The thumb and the number beside it, or `none` when nobody has praised it yet. */
export function PraiseSwitch({
  of,
  none = '点赞',
  toggle,
}: {
  of: Praised;
  none?: ComponentChild;
  toggle: (of: Praised) => void;
}) {
  return (
    <button
      type="button"
      class="praise"
      aria-label={`点赞 ${Number(of.false_praise) || ''}`}
      aria-pressed={Number(of.is_praise) === 1}
      onClick={() => toggle(of)}
    >
      <svg viewBox="0 0 24 24" aria-hidden="true">
        <path d="M7 10.500v9H4.500v-9zM7 10.500l4-7c1.700 0 2.500 1.200 2.200 2.800l-.6 3.200h5.200c1.300 0 2.200 1.200 1.900 2.400l-1.500 6c-.2.900-1 1.600-2 1.600H7" />
      </svg>
      {Number(of.false_praise) || none}
    </button>
  );
}
