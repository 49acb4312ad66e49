/*
 * Keeps one shop application for each member and takes it from waiting to approved or refused. The
 * fields live in a map per mall, while the state lives on the member as `uog_state`, so both have
 * to change together. Applying and changing both pass the form through `checked`, and a review
 * then settles what waits. The code counts on `refuse` not returning: what follows a refusal must
 * not run.
 */
import {
  check_input,
  enterprise,
  individual,
  pictureFields,
  textFields,
} from '../../src/agents/shop-application/form';
import type { FoundApplication, ShopApplication } from '../../src/agents/shop-application/records';
import { refuse } from '../answer';
import { type Mall, type Member, partOf } from '../mall';
import { tellMember } from './members';

/** What members have applied for a shop with, by their number. */
const applications = partOf(() => new Map<number, ShopApplication>());

/** Whether a member's application waits, and what has become of it. */
const states = { waiting: 0, approved: 1, refused: 2 };

/**
 * Four fields move out of `merchant` to stand beside it, as text; one that was never stored
 * becomes an empty string. Without an application the answer is null.
 */
export function shopApplicationOf(mall: Mall, { id }: Member): FoundApplication | null {
  const found = applications(mall).get(id);
  if (!found) return null;
  const { paySourceMall, angleOther, anglex, angley, ...merchant } = found;
  const text = (value: unknown) => String(value ?? '');
  return {
    merchant,
    paySourceMall: text(paySourceMall),
    angleOther: text(angleOther),
    anglex: text(anglex),
    angley: text(angley),
  };
}

export function applyForShop(mall: Mall, member: Member, params: Record<string, string>): void {
  if (member.is_uog) refuse('您已提交过入驻申请');
  // Counting works as a number because entries are not deleted here and `is_uog` stops a second
  // application: after two, the next is 3.
  const id = applications(mall).size + 1;
  // `checked` runs before anything is stored, so a refused form leaves both map and member as they
  // were.
  applications(mall).set(member.id, { ...checked(mall, params), id });
  Object.assign(member, { is_uog: 1, uog_state: states.waiting });
}

/** Whatever is changed is reviewed anew. */
export function changeShopApplication(mall: Mall, member: Member, params: Record<string, string>): void {
  const found = applications(mall).get(member.id);
  // The application is found by member, and the id sent must match it too. It arrives as text,
  // hence `String`.
  if (!found || String(found.id) !== params.id) return refuse('入驻申请不存在');
  if (member.uog_state === states.approved) refuse('入驻申请已通过审核，不能修改');
  // Replaces the whole record, so a field left out of `params` becomes empty instead of keeping
  // its old value. Only the id carries over.
  applications(mall).set(member.id, { ...checked(mall, params), id: found.id });
  member.uog_state = states.waiting;
}

/**
 * Decides a waiting application once. A refused one must go through `changeShopApplication` before
 * it can be reviewed again. The member is told the result, and the caller gets a short text of it.
 */
export function reviewShop(mall: Mall, member: Member, isApproved: boolean): string {
  const found = applications(mall).get(member.id);
  if (!found || member.uog_state !== states.waiting) return refuse('没有待审核的入驻申请');
  member.uog_state = isApproved ? states.approved : states.refused;
  const name = String(found.merchantName);
  if (isApproved) tellMember(member, '入驻申请已通过', `您的店铺“${name}”已通过审核`);
  else tellMember(member, '入驻申请未通过', `您的店铺“${name}”未通过审核：证件照片不清晰，请修改后重新提交`);
  return `${name} ${isApproved ? '已通过' : '未通过'}`;
}

/** What the form asks for, and nothing else that a client may send. */
function checked(mall: Mall, params: Record<string, string>): Record<string, string> {
  // A missing or unknown type finds no form and is refused before any step is checked.
  const form = { 1: individual, 2: enterprise }[Number(params.merchantType)] ?? refuse('请选择开店方式');
  const missing = form.form_data.map((step) => check_input(step, params)).find(Boolean);
  if (missing) refuse(missing);
  if (params.agreement !== 'true') refuse('请先同意合作协议');
  const isCompany = form === enterprise;
  if (isCompany && !['1', '2', '3', '4'].includes(params.enterpriseType ?? '')) refuse('请选择企业店类型');
  const pictures = pictureFields(form).map(({ name }) => name);
  const isOurs = (address: string) => address.startsWith(`${mall.files}/openstore/`);
  // A picture field may hold several addresses separated by commas. Empty fields pass here, so
  // whether a picture is required is up to `check_input`.
  if (!pictures.flatMap((name) => listed(params[name])).every(isOurs)) refuse('图片地址不正确');
  const columns = mall.columns.map(({ id }) => String(id));
  if (!listed(params.merchantColumn).every((id) => columns.includes(id))) refuse('栏目不存在');
  // The form names the dictionary type that its promises come from. If that type is absent the
  // list is empty, and any chosen promise is refused.
  const promises = (mall.dictionary.get(form.promises) ?? []).map(({ id }) => String(id));
  if (!listed(params.merchantAttributeId).every((id) => promises.includes(id))) refuse('商户保证不存在');
  const kept = [
    ...textFields(form).map(([name]) => name),
    ...pictures,
    ...['merchantProvinceName', 'merchantCityName', 'merchantRegionName', 'merchantType'],
    ...['paySourceMall', 'anglex', 'angley'],
  ];
  // Every kept name gets a value, empty if it wasn't sent; other params are dropped.
  const fields = Object.fromEntries(kept.map((name) => [name, params[name] ?? '']));
  // An individual shop stores an empty `enterpriseType`, even if the client sent one.
  return { ...fields, enterpriseType: isCompany ? (params.enterpriseType ?? '') : '' };
}

/**
 * Without the filter, an empty text would split into one empty entry and fail the checks above.
 * "3,,5" gives "3" and "5".
 */
const listed = (text = '') => text.split(',').filter(Boolean);
