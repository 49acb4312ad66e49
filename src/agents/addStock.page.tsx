import { signal } from '@preact/signals';
import { back, isRefused, ready, say, set_header, show, toast } from 'shell';
import { findStore } from '../ui/agent';
import { oneAtATime } from '../ui/one-at-a-time';
import { DoneBefore, sendOnce } from '../ui/outcome';
import { Awaited, needed } from '../ui/waiting/needed';
import { RowForm, specificationsFor } from './addStock/row-form';
import { addRow, change, clearRows, isBlank, lacking, rows, type StockRow } from './addStock/rows';

const store = needed(() => findStore('添加库存仅零售店可以使用'));

/** From the first try on, what is missing is marked. */
const isChecked = signal(false);

ready(() => {
  set_header('addStock', '添加库存');
  show(<Page />);
  store.ask();
});

const missingIn = (row: StockRow) => {
  const specifications = row.product && specificationsFor(row.product.id).answer.value;
  // While they are unknown, so is whether one has to be chosen.
  return lacking(row, !specifications || specifications.length > 0);
};

/** Sends the rows one after another. After a refusal the next try goes on with the row that was refused. */
const submit = oneAtATime(async () => {
  const wanted = rows.value.filter((row) => !isBlank(row));
  isChecked.value = true;
  if (!wanted.length || wanted.some((row) => missingIn(row).length))
    return toast('请填写完整库存信息！', 500);
  for (const row of wanted) if (row.state !== 'added') await add_agentProduct(row);
  await say('成功添加库存信息');
  clearRows();
  back();
});

async function add_agentProduct(row: StockRow): Promise<void> {
  const { product, attribute, number, mark } = row;
  const entry = {
    product: product?.name,
    productId: product?.id,
    productNumber: number,
    productAttribute: attribute || '无属性库存',
    agentName: store.answer.value?.agent_name,
  };
  change(row, { state: 'sent' });
  try {
    await sendOnce('phone/agent/order/add_agent_product', entry, { wish: true, mark });
    change(row, { state: 'added' });
  } catch (reason) {
    if (reason instanceof DoneBefore) return change(row, { state: 'added' });
    // Nothing else says that the mall has not noted it.
    if (isRefused(reason)) change(row, { state: 'open' });
    throw reason;
  }
}

function Page() {
  if (!store.answer.value) return <Awaited of={store} />;
  return (
    <div class="add-stock">
      {rows.value.map((row) => (
        <RowForm
          key={row.mark}
          of={row}
          missing={isChecked.value ? missingIn(row) : []}
          isSending={submit.isBusy.value}
        />
      ))}
      <button type="button" class="button soft more" disabled={submit.isBusy.value} onClick={addRow}>
        继续添加
      </button>
      <footer class="foot-bar">
        <button type="button" class="button wide" aria-busy={submit.isBusy.value} onClick={submit}>
          确认
        </button>
      </footer>
    </div>
  );
}
