/*
 * Lists a member's notices and dynamics and lets him mark or delete the latter. Each handler
 * starts from the record that member() gives, so ids are looked up among his own messages only.
 * Changes are made on that record itself.
 */
import { type Answers, refuse } from '../../answer';
import type { Dynamic, Notice } from '../../data/members';
import { counted } from '../../lists';

/** News of the mall and of parcels, and notices: a member sees his own, the newest first. */
export const answers: Answers = {
  'phone/dynamic/find_notice': ({ params, member }) => counted(newest(member().notices), params),

  'phone/dynamic/find_dynamic'({ params, member }) {
    const ofType = member().dynamics.filter(({ type }) => type === Number(params.type));
    return counted(newest(ofType), params);
  },

  'phone/dynamic/find_dynamic_detail'({ params, member }) {
    return chosen(member().dynamics, params.id)[0];
  },

  'phone/dynamic/update_dynamic'({ params, member }) {
    for (const dynamic of chosen(member().dynamics, params.id)) dynamic.is_read = 1;
  },

  'phone/dynamic/delete_dynamic'({ params, member }) {
    const own = member();
    const gone = chosen(own.dynamics, params.id);
    // Puts a new array in place of the old one, which is why the member is held in own.
    own.dynamics = own.dynamics.filter((dynamic) => !gone.includes(dynamic));
  },
};

const newest = <Message extends Notice | Dynamic>(messages: Message[]): Message[] =>
  messages.toSorted((a, b) => b.create_time - a.create_time);

/** Those that a list of ids names, joined by ",". */
function chosen(dynamics: Dynamic[], ids = ''): Dynamic[] {
  // Whole ids are compared, so "3,15" does not match 5. Ids without a message are passed over as
  // long as one is found.
  const found = dynamics.filter(({ id }) => ids.split(',').includes(String(id)));
  return found.length ? found : refuse('消息不存在');
}
