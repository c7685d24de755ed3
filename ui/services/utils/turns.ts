/**
 * Tells whether a request is still the latest of its kind, since answers may come in another order. Screens that keep the
 * answer themselves use `useLoading`.
 */
export function makeTurns() {
  let last = 0;
  return () => {
    const turn = ++last;
    return () => turn === last;
  };
}
