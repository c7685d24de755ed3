/** What a card of the company's apps tells, as its sender wrote it; its other fields belong to its kind. */
export interface CardDetail {
  type?: string;
  /** 1 while the user may still change the task. */
  taskEditable?: number;
  [field: string]: unknown;
}

/** Nothing where it can't be read. */
export function readCardDetail(detail: unknown): CardDetail | undefined {
  try {
    const read = JSON.parse(String(detail));
    return read && typeof read === 'object' ? read : undefined;
  } catch {
    return undefined;
  }
}
