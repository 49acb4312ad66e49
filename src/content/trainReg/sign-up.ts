import { isMobileNumber } from '../../ui/forms/phone-number';

/** Where the tournament is played, and between which instants (in ms) squads sign up there. */
export interface Venue {
  id: number;
  province: string;
  city: string;
  startTime: number;
  endTime: number;
}

export interface SquadMember {
  memberName: string;
  /** "1" a man, "2" a woman. */
  gender?: string;
  /** The leader's, who stands last. */
  cellPhone?: string;
}

/** The label of the first field that is empty, as its member reads it. */
export function emptyField(fields: readonly (readonly [label: string, text: string])[]): string | undefined {
  const empty = fields.find(([, text]) => !text);
  return empty && `${empty[0]}不能为空`;
}

export const phoneFault = (cellPhone: string): string | undefined =>
  isMobileNumber(cellPhone) ? undefined : '请输入正确的11位手机号';

/** Why a squad can't sign up for a venue now. */
export function checkTime({ province, city, startTime, endTime }: Venue, now: number): string | undefined {
  if (now < startTime) return `${province}${city}报名还未开始`;
  return now > endTime ? `${province}${city}报名已结束` : undefined;
}

/** Those who are named, each once, and the leader last. */
export function squadOf(rows: readonly SquadMember[], leader: SquadMember): SquadMember[] {
  const names = rows.map(({ memberName }) => memberName);
  return [
    ...rows.filter(({ memberName }, place) => memberName && names.indexOf(memberName) === place),
    leader,
  ];
}

/** The first instant of a month, written as 1970-01, on the phone's clock. */
export function birthdateOf(month: string): number {
  const [year = 0, number = 1] = month.split('-').map(Number);
  return new Date(year, number - 1, 1).getTime();
}
