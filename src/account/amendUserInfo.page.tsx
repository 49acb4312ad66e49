import { signal } from '@preact/signals';
import {
  back,
  get_datetime,
  getUserInfo,
  goTo,
  ignoreRefusal,
  ready,
  reload,
  say,
  send,
  set_header,
  set_userLogin,
  show,
  stored,
  type UserRecord,
  whenShown,
} from 'shell';
import { chooseOne } from '../ui/forms/choose-one';
import { chooseDay } from '../ui/forms/day-picker';
import { Form } from '../ui/forms/form';
import { Choice, Row } from '../ui/forms/form-rows';
import { keepUnsent } from '../ui/forms/unsent';
import { oneAtATime } from '../ui/one-at-a-time';
import { HeadPicture } from '../ui/pictures/head-picture';
import { remembered } from '../ui/remembered';
import { keptText, shownText } from '../ui/texts/kept-text';
import { Awaited, needed } from '../ui/waiting/needed';
import { refreshMemberCentre } from './member-centre';

/** What the mall knows of the member beside what every page shows of him. */
interface Profile extends UserRecord {
  /** 1 a man, 2 a woman; others have not said. */
  user_sex: number | string | null;
  /** In ms. */
  user_birthday: number | string | null;
  user_referee: string | null;
}

type Field = 'user_name' | 'user_sex' | 'user_birthday' | 'user_referee';

const findProfile = async () => (await getUserInfo()) as Profile;
const profile = needed(findProfile);
/** What he has changed here and not saved yet. All else is sent as the mall has it. */
const changes = signal<Partial<Record<Field, string>>>({});
/** The same, while he is away to crop his picture. */
const leftChanges = remembered('changes', changes.value);
/** The picture that he has cropped. It counts until he saves his profile. */
const imgUrl = signal(stored.text('imgUrl'));

ready(() => {
  keepUnsent({ changes });
  changes.value = { ...leftChanges.value, ...changes.value };
  set_header('amendUserInfo', '个人信息', true, '', leave);
  show(<ProfileForm />);
  profile.ask();
});
whenShown(() => {
  imgUrl.value = stored.text('imgUrl');
  profile.ask();
});

/** What he has not saved is over, also where a browser keeps this page. */
function leave(): void {
  changes.value = {};
  leftChanges.value = {};
  back();
}

function change(field: Field, value: string): void {
  changes.value = { ...changes.value, [field]: value };
}

function toPicture(picture: string): void {
  leftChanges.value = changes.value;
  goTo(`modifyPicture?url=${encodeURIComponent(picture)}`);
}

/** Once it is bound, the page is another account's, perhaps. What he has typed here is still his. */
const bindPhone = () =>
  set_userLogin(5, () => {
    leftChanges.value = changes.value;
    reload();
  });

const save = oneAtATime(async () => {
  // He may have changed the rest of it on another page since this one was drawn.
  const { user_sex, user_name, user_phone, user_birthday, user_head, user_referee, star } =
    await findProfile();
  const fields = {
    user_sex,
    user_name,
    user_phone,
    user_birthday,
    user_head: imgUrl.value ?? user_head,
    user_referee,
    star,
    ...changes.value,
  };
  const texts = Object.entries(fields).map(([name, value]) => [name, keptText(shownText(value))]);
  await send('phone/password/update_portrait', Object.fromEntries(texts));
  stored.remove('imgUrl');
  await Promise.all([profile.ask().catch(ignoreRefusal), say('修改成功')]);
  imgUrl.value = null;
  refreshMemberCentre();
  leave();
});

const sexes = ['男', '女'];

async function chooseSex(place: number): Promise<void> {
  const chosen = await chooseOne('选择性别', sexes, place);
  if (chosen !== undefined) change('user_sex', String(chosen + 1));
}

async function chooseBirthday(birthday: string): Promise<void> {
  const start = birthday || '1990-01-01';
  const chosen = await chooseDay({ title: '选择生日', start, to: get_datetime().date1 });
  // In this form every phone reads it as the beginning of the day where the member is.
  if (chosen) change('user_birthday', String(new Date(chosen.replace(/-/g, '/')).getTime()));
}

function ProfileForm() {
  const own = profile.answer.value;
  if (!own) return <Awaited of={profile} name="个人信息" />;
  const current = { ...own, ...changes.value };
  const sex = Number(current.user_sex) - 1;
  const birthday = Number(current.user_birthday) ? get_datetime(Number(current.user_birthday)).date1 : '';
  const picture = imgUrl.value ?? shownText(own.user_head);
  return (
    <Form class="profile" submit={save}>
      <button type="button" class="head" onClick={() => toPicture(picture)}>
        <HeadPicture src={picture} size={77} sex={current.user_sex} />
        点击修改头像
      </button>
      <div class="form-rows">
        <Row label="姓名">
          <Text field="user_name" label="姓名" placeholder="请输入您的姓名" own={own} />
        </Row>
        <Phone number={own.user_phone} />
        <Choice label="性别" placeholder="请选择" text={sexes[sex] ?? ''} choose={() => chooseSex(sex)} />
        <Choice label="生日" placeholder="请选择" text={birthday} choose={() => chooseBirthday(birthday)} />
        <Row label="服务顾问">
          <Text field="user_referee" label="服务顾问" own={own} isFixed={Number(own.star) !== 1} />
        </Row>
      </div>
      <button type="submit" class="button save" disabled={save.isBusy.value}>
        保 存
      </button>
    </Form>
  );
}

/** Whoever has come by WeChat may have none yet. */
function Phone({ number }: { number?: string }) {
  if (!/^\d+$/.test(number ?? ''))
    return <Choice label="手机号" placeholder="点击绑定手机号" text="" choose={bindPhone} />;
  return (
    <Row label="手机号">
      <input readOnly value={number} aria-label="手机号" />
    </Row>
  );
}

const Text = ({
  field,
  label,
  placeholder,
  own,
  isFixed,
}: {
  field: 'user_name' | 'user_referee';
  label: string;
  placeholder?: string;
  own: Profile;
  isFixed?: boolean;
}) => (
  <input
    readOnly={isFixed}
    value={changes.value[field] ?? shownText(own[field])}
    placeholder={placeholder}
    aria-label={label}
    onInput={({ currentTarget }) => change(field, currentTarget.value)}
  />
);
