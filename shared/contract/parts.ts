import type { JsonText } from './json';

type Call = { data?: unknown; answer?: unknown };

/**
 * What pages and one part of the back end say to each other. Pages send `tells` (never answered), `calls` (answered at
 * most once) and `callsNow` (synchronous: the page waits for the answer). `events` go from the back end to the pages that
 * listen.
 *
 * The back end also hears some names that no page of this program says, and tells some that none hears. They stand last
 * in their list.
 */
export type Contract = {
  tells: object;
  calls: object;
  callsNow: object;
  events: object;
};

/** The arguments after a name: none if it goes without data. */
export type Payload<Data> = undefined extends Data ? [data?: Data] : [data: Data];
export type DataOf<C> = C extends { data: infer Data } ? Data : undefined;
export type AnswerOf<C> = C extends { answer: infer Answer } ? Answer : undefined;

type Given<C> = AnswerOf<C> | JsonText<AnswerOf<C>> | undefined;

type Answers<Calls, Sender> = {
  [Name in keyof Calls]: Calls[Name] extends Call
    ? (data: DataOf<Calls[Name]>, from: Sender) => Given<Calls[Name]> | Promise<Given<Calls[Name]>>
    : never;
};

/** The back end's side: it only compiles if every name has its handler. */
export type Handlers<M extends Contract, Sender> = {
  tells: { [Name in keyof M['tells']]: (data: M['tells'][Name], from: Sender) => void | Promise<void> };
  calls: Answers<M['calls'], Sender>;
  callsNow: {
    [Name in keyof M['callsNow']]: (data: DataOf<M['callsNow'][Name]>, from: Sender) => AnswerOf<M['callsNow'][Name]>;
  };
};

/** The page's side: the name determines the types of data and answer. */
export interface Ask<M extends Contract> {
  tell<Name extends keyof M['tells']>(name: Name, ...data: Payload<M['tells'][Name]>): void;
  /** Resolves with undefined if there is no answer. */
  call<Name extends keyof M['calls']>(
    name: Name,
    ...data: Payload<DataOf<M['calls'][Name]>>
  ): Promise<AnswerOf<M['calls'][Name]> | undefined>;
  callNow<Name extends keyof M['callsNow']>(
    name: Name,
    ...data: Payload<DataOf<M['callsNow'][Name]>>
  ): AnswerOf<M['callsNow'][Name]>;
  /** Returns a function that stops listening. */
  on<Name extends keyof M['events']>(name: Name, run: (data: M['events'][Name]) => void): () => void;
}
