/*
 * Lists the agents directly below one agent, each in a box with figures, under a total of those
 * figures. The list is asked for once; when it arrives, each row asks for its own figures through
 * the shared `inTurn`. After that `renew` goes over the rows already found and asks for their
 * figures again, but never for the list itself. The page draws from the answers as they come in,
 * so the total and the boxes fill up step by step.
 */
import {
  $_GET,
  askList,
  get_datetime,
  goTo,
  Nothing,
  ready,
  set_header,
  show,
  stored,
  whenShown,
  whole,
} from 'shell';
import { isRetailStore } from '../ui/agent';
import { fewAtATime } from '../ui/few-at-a-time';
import { LineIcon } from '../ui/pictures/line-icon';
import { shownText } from '../ui/texts/kept-text';
import { Awaited, type Needed, needed } from '../ui/waiting/needed';
import { type NextAgent, nameOf, titleOf } from './next-agents';
import { Figures, findStatist, type Statist, totalOf } from './statist';
import { isCounting, known, Lacking } from './sum';
import { today } from './today';

const { agentType, userid } = $_GET;

interface Row extends NextAgent {
  statist: Needed<Statist>;
}

const inTurn = fewAtATime();
const blank: NextAgent = { user_id: 0, user_name: '', agent_name: '', province: '', city: '', region: '' };

/** The agents directly below the one whom the page shows. Whoever runs a store has none. */
const agents = needed(async (): Promise<Row[]> => {
  const isStore = await isRetailStore();
  const question = userid ? { login_user_id: userid } : {};
  // For a store the mall isn't asked at all. `rows[0]` is then undefined, which is why the heading
  // below takes the store's name from the stored record instead.
  const found = isStore ? [] : await askList<NextAgent>('phone/agent/order/find_next_agent', question);
  const rows = found.map((sent) => {
    const agent = whole(blank, sent);
    return { ...agent, statist: needed(() => inTurn(() => findStatist(agent.user_id))) };
  });
  const name = isStore ? stored.record('agentData')?.agent_name : titleOf(agentType, rows[0]);
  set_header('agentCount', shownText(name));
  // Asked before the rows are returned, so the figures are already under way when the page first
  // draws the boxes.
  for (const { statist } of rows) statist.ask();
  return rows;
});

ready(() => {
  set_header('agentCount', '');
  show(<Page />);
  agents.ask();
  // Once now, and again at midnight.
  today.subscribe(renew);
  whenShown(renew);
});

/**
 * Until the list has come there is no answer, and the loop goes over nothing. The first call, made
 * on subscribing, therefore does no work.
 */
function renew(): void {
  for (const { statist } of agents.answer.value ?? []) statist.renew();
}

/**
 * Takes the same agent along. Without a `userid` the address has no query, and the detail page
 * falls back to the signed-in member.
 */
const toDetail = () => goTo(`agentCountDetail${userid ? `?userid=${userid}` : ''}`);

const calendarIcon =
  'M6.5 5.5h11A2.5 2.5 0 0 1 20 8v9.5a2.5 2.5 0 0 1-2.5 2.5h-11A2.5 2.5 0 0 1 4 17.5V8a2.5 2.5 0 0 1 2.5-2.5zM4 10h16M8.5 3.5v4M15.5 3.5v4M8 14h2M14 14h2';

function Page() {
  const rows = agents.answer.value;
  if (!rows) return <Awaited of={agents} name="代理数据" />;
  const figures = rows.map(({ statist }) => statist);
  // There are rows, but not one has figures: a total would then read as if nothing had been
  // earned, so null goes to `Figures` instead. With no rows at all this is false and the total of
  // an empty list is shown. If two of three rows are known and nothing is being counted any more,
  // the total is that of the two.
  const isUnknown = rows.length > 0 && !known(figures).length;
  return (
    <div class="next-agents">
      <section class="totals">
        <header>
          <h2>单笔订单收益</h2>
          <button type="button" aria-label="订单详情" onClick={toDetail}>
            <LineIcon path={calendarIcon} />
          </button>
        </header>
        <Figures of={isCounting(figures) || isUnknown ? null : totalOf(known(figures))} />
        <Lacking of={figures} />
      </section>
      {rows.map((row) => (
        <AgentBox key={row.user_id} of={row} />
      ))}
      {!rows.length && (
        <Nothing
          picture="bar-chart"
          advice="您自己的订单和收益在订单详情里"
          lead={['查看订单详情', toDetail]}
        >
          暂无下级代理
        </Nothing>
      )}
    </div>
  );
}

/**
 * The link of a province's box leads to this same page, now with that agent's id and the type
 * `city`, so one page serves both levels.
 */
function AgentBox({ of: agent }: { of: Row }) {
  const { user_id, user_name, statist } = agent;
  return (
    <section class="next-agent">
      <header>
        <h2>{shownText(nameOf(agentType, agent))}</h2>
        {agentType === 'province' && (
          <a class="go" href={`agentCount.html?agentType=city&userid=${user_id}`}>
            查看区级代理
          </a>
        )}
      </header>
      <Figures of={statist.answer.value} />
      <footer>
        <span class="one-line">代理人：{shownText(user_name)}</span>
        <time>{get_datetime(today.value.join('/'), '/').date1}</time>
      </footer>
    </section>
  );
}
