/*
 * Lets a member choose between two kinds of shop, and for the second also a type of enterprise,
 * then leads to the form for it. Two signals hold the choice, and an earlier application fills
 * them only while nothing is chosen. The choice is written to stored before the page is left,
 * because the application form reads the enterprise type from there.
 */
import './opentype.css';
import { signal } from '@preact/signals';
import { goTo, ready, set_header, show, stored, toast } from 'shell';
import { Missing, needed } from '../ui/waiting/needed';
import { findApplication, isChangeable } from './shop-application/find';
import { enterpriseTypes } from './shop-application/form';
import { Option } from './shop-application/option';

const shops = {
  1: { name: '个人开店', hint: '适合个人、个体工商店户入驻，提供身份证即可开店' },
  2: { name: '企业开店', hint: '适合公司/企业开店，提供营业执照等资料即可开店' },
};
type ShopKind = keyof typeof shops;

const kind = signal<ShopKind | 0>(0);
/**
 * The place in enterpriseTypes counted from 1; 0 means that none is chosen.
 */
const enterpriseType = signal(0);

/** What the member has applied with before, which the form begins with. He may choose before it is there. */
const earlier = needed(async () => {
  if (!(await isChangeable())) return;
  const { merchantType, enterpriseType: type } = await findApplication();
  // Looked at after both waits, so that a choice made meanwhile is not overwritten.
  if (kind.value) return;
  kind.value = Number(merchantType) === 1 ? 1 : 2;
  // Reads the kind set just above, so the order matters. Number turns a "3" into 3, without which
  // the strict comparison with place + 1 would tick nothing.
  enterpriseType.value = kind.value === 2 ? Number(type) : 0;
});

ready(() => {
  set_header('opentype', '选择开店方式');
  show(<Kinds />);
  earlier.ask();
});

function openForm(): void {
  if (kind.value === 1) {
    stored.set('merchant_type', '1');
    return goTo('individ');
  }
  if (!enterpriseType.value) return toast('请先请选择企业店类型', 1000);
  stored.set('merchant_type', '2');
  stored.set('enterprise_type', String(enterpriseType.value));
  goTo('enterprise');
}

const Kinds = () => (
  <div class="open-type">
    <ul class="kinds">
      {([1, 2] as const).map((one) => (
        <li key={one}>
          <Option
            name="merchant_type"
            isOn={kind.value === one}
            turn={() => {
              // The enterprise type stays as it is: whoever switches to 1 and back finds it still
              // ticked, and openForm passes over it for 1.
              kind.value = one;
            }}
          >
            {shops[one].name}
          </Option>
        </li>
      ))}
    </ul>
    <p class="hint">{kind.value ? shops[kind.value].hint : ''}</p>
    <ul class={kind.value === 2 ? 'kinds types' : 'kinds types folded'} aria-hidden={kind.value !== 2}>
      {enterpriseTypes.map((text, place) => {
        // Just the first two parts are shown, so a text may hold the colon and space only once.
        const [name, about] = text.split(': ');
        return (
          <li key={text}>
            <Option
              name="enterprise_type"
              isOn={enterpriseType.value === place + 1}
              turn={() => {
                enterpriseType.value = place + 1;
              }}
            >
              <span>
                <b>{name}: </b>
                {about}
              </span>
            </Option>
          </li>
        );
      })}
    </ul>
    {earlier.isMissing.value && <Missing of={earlier} />}
    <button type="button" class="button wide" onClick={openForm}>
      立即开店
    </button>
  </div>
);
