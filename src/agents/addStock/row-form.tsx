/*
 * Draws one row of the stock form: product, specifications and number. Typed text leads to a
 * delayed search whose suggestions set the row's product; the product then replaces the
 * suggestions with its specifications. The row itself lives in the rows module and is changed
 * through its functions, while specifications are kept here by product id and shared between rows.
 */
import { useEffect, useMemo, useRef } from 'preact/hooks';
import { askList, askRecord } from 'shell';
import type { ProductDetail } from '../../catalogue/records';
import { type Specification, specificationsOf } from '../../catalogue/specifications';
import { Row } from '../../ui/forms/form-rows';
import { shownText } from '../../ui/texts/kept-text';
import { Missing, type Needed, needed } from '../../ui/waiting/needed';
import { change, choose, in_input, isLocked, type Part, type StockRow, wholeNumber } from './rows';

interface Found {
  id: number;
  product_name: string;
}

/**
 * One entry for each product id, kept as long as the module is loaded, so a second row with the
 * same product finds the answer already there.
 */
const known = new Map<number, Needed<Specification[]>>();

/** What one has to choose of a product beside the product itself. */
export function specificationsFor(id: number): Needed<Specification[]> {
  // This merely prepares the request, so it can be called while rendering or checking a row.
  // Specifications does the asking.
  const found =
    known.get(id) ??
    needed(async () => {
      const product = await askRecord<ProductDetail>('common/find_product_detail', { id });
      return specificationsOf(product.product_attribute ?? []);
    });
  known.set(id, found);
  return found;
}

/**
 * A row stays "sent" when sending fails without a clear refusal, so its note asks the member to
 * confirm once more.
 */
const notes = { open: '', sent: '没有收到结果，请再次确认', added: '已添加' };

/** Once a row has been sent it stays as it is: what the mall has noted can't be changed here. */
export function RowForm({
  of: row,
  missing,
  isSending,
}: {
  of: StockRow;
  missing: Part[];
  /** The rows are on their way as they stood at the tap, also those whose turn has not come. */
  isSending: boolean;
}) {
  const kind = (part: Part) => (missing.includes(part) ? 'lacks' : '');
  return (
    <fieldset class="form-rows" disabled={isSending || isLocked(row)}>
      <Row label="商品名" class={kind('product')}>
        <input
          aria-label="商品名"
          placeholder="输入搜索词，选择商品"
          value={row.text}
          onInput={({ currentTarget: field }) => {
            in_input(row, field.value);
            if (row.product) field.value = '';
          }}
        />
      </Row>
      {!row.product && row.text.trim() && <Suggestions of={row} />}
      {row.product && <Specifications of={row} id={row.product.id} kind={kind('attribute')} />}
      <Row label="添加数量" class={kind('number')}>
        <input
          aria-label="添加数量"
          inputMode="numeric"
          value={row.number}
          onInput={({ currentTarget: field }) => {
            const number = wholeNumber(field.value);
            change(row, { number });
            // The field is corrected by hand, because a cleaned number equal to the one already
            // stored may bring no new render to do it.
            field.value = number;
          }}
        />
      </Row>
      {notes[row.state] && <p class="note">{notes[row.state]}</p>}
    </fieldset>
  );
}

/** How long the text has to rest before it is searched for, in ms. */
const rest = 250;

/** The products that fit what was typed. */
function Suggestions({ of: row }: { of: StockRow }) {
  const key_word = row.text.trim();
  // Each search text has its own request. A late answer to an earlier text lands in an object no
  // longer read here, so it can't replace newer suggestions. Spaces at the ends start no new
  // search.
  const search = useMemo(() => {
    const question = { key_word, sort: 1, desc: 'asc', x: 0, y: 500 };
    return needed(() => askList<Found>('productshow/find_search', question));
  }, [key_word]);
  useEffect(() => {
    const timer = setTimeout(search.ask, rest);
    // A change of text cancels the waiting search: with letters typed 100 ms apart, just the last
    // one leads to a request, 250 ms after it.
    return () => clearTimeout(timer);
  }, [search]);
  // Those for the text before stay until there are others.
  const last = useRef<Found[]>([]);
  // An empty answer is still an answer and clears the earlier suggestions. The note that nothing
  // was found waits for it, so it doesn't show during a search.
  const found = search.answer.value ?? last.current;
  last.current = found;
  if (search.isMissing.value) return <Missing of={search} />;
  if (!found.length) return search.answer.value && <p class="nothing-found">没有找到相关商品</p>;
  return (
    <ul class="suggestions">
      {found.map(({ id, product_name }) => {
        // The shown form of the name is also what the row keeps, as its text and as its product's
        // name.
        const name = shownText(product_name);
        return (
          <li key={id}>
            <button type="button" onClick={() => change(row, { product: { id, name }, text: name })}>
              {name}
            </button>
          </li>
        );
      })}
    </ul>
  );
}

function Specifications({ of: row, id, kind }: { of: StockRow; id: number; kind: string }) {
  const specifications = specificationsFor(id);
  useEffect(() => {
    // Another row may have brought the answer already; then nothing is asked again.
    if (!specifications.answer.value) specifications.ask();
  }, [id]);
  const all = specifications.answer.value;
  if (!all) return specifications.isMissing.value ? <Missing of={specifications} /> : null;
  // A product without specifications needs no choice, so the row shows nothing here.
  if (!all.length) return null;
  return (
    <div class={`specifications ${kind}`}>
      <p>
        <span>商品属性</span>
        {row.attribute || <i class="placeholder">请选择商品属性</i>}
      </p>
      {all.map((specification) => (
        <fieldset key={specification.name}>
          <legend>{specification.name}</legend>
          {specification.values.map((value) => (
            <button
              key={value.id}
              type="button"
              aria-pressed={row.ids.includes(value.id)}
              onClick={() => choose(row, all, specification, value.id)}
            >
              {value.value}
            </button>
          ))}
        </fieldset>
      ))}
    </div>
  );
}
