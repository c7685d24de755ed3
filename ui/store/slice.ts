/** How far a request has got. */
export type RequestState = 'start' | 'success' | 'error';

/** Actions as a union, from a table of their fields by their type. */
export type ActionOf<Fields> = { [Type in keyof Fields]: { type: Type } & Fields[Type] }[keyof Fields];

/** What an action sets; a field answered as undefined is cleared. */
export type Cases<State, Fields> = {
  [Type in keyof Fields]: (action: Fields[Type], state: State) => Partial<State>;
};

/** The case of an action that carries the state's own fields: it sets those that it carries. */
export const assign = <Fields extends object>(action: Fields) => {
  const { type: _, ...fields } = action as Fields & { type: string };
  return fields as unknown as Fields;
};

/** A slice that assigns what its actions carry and nothing else. */
export const makeSlice =
  <State extends object, Fields extends object>(initial: State, cases: Cases<State, Fields>) =>
  (state: State = initial, action: { type: string }): State => {
    if (!Object.hasOwn(cases, action.type)) return state;
    const { [action.type as keyof Fields]: change } = cases;
    return { ...state, ...change(action as never, state) };
  };

/** A slice with data of one enterprise: "RESET", the change to another, brings its first state back. */
export const makeDataSlice = <State extends object, Fields extends object>(
  initial: State,
  cases: Cases<State, Fields>,
) => {
  const reduce = makeSlice(initial, cases);
  return (state: State | undefined, action: { type: string }) =>
    action.type === 'RESET' ? initial : reduce(state, action);
};
