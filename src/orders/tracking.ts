export interface Step {
  time: string;
  text: string;
}

/** Where a parcel has been, the latest first. Where there are no steps, `note` says why. */
export interface Tracking {
  steps: Step[];
  note: string;
}

const nothing = '没有查到物流信息';

/**
 * Reads what the mall has learnt about a parcel. Its answers have the form of the service that the mall asks: `kdiType`
 * 1 stands for two of them, which are told apart by their fields; another one answers with a text of its own.
 */
export function readTracking(data: unknown, kdiType: unknown): Tracking {
  return Number(kdiType) === 1 ? readRecord(asRecord(data)) : readText(data);
}

function readRecord(answer: Fields): Tracking {
  if (answer.LogisticCode) return tracked(answer.Traces, 'AcceptTime', 'AcceptStation', true);
  if (Array.isArray(answer.data) && answer.data.length) return tracked(answer.data, 'time', 'context');
  return { steps: [], note: Number(answer.returnCode) === 500 ? textOf(answer.message) : nothing };
}

function readText(data: unknown): Tracking {
  const { status, msg, result } = asRecord(typeof data === 'string' ? parsed(data) : data);
  if (msg && Number(status) !== 0) return { steps: [], note: textOf(msg) };
  return tracked(asRecord(result).list, 'time', 'status');
}

type Fields = Record<string, unknown>;

function tracked(list: unknown, time: string, text: string, isOldestFirst = false): Tracking {
  const rows = Array.isArray(list) ? list.map(asRecord) : [];
  const steps = rows.map((row) => ({ time: textOf(row[time]), text: textOf(row[text]) }));
  if (isOldestFirst) steps.reverse();
  return { steps, note: steps.length ? '' : nothing };
}

const asRecord = (value: unknown): Fields => (value && typeof value === 'object' ? (value as Fields) : {});
const textOf = (value: unknown) => String(value ?? '');

function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}
