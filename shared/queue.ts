/** Makes a function that begins each piece of work once those before it have ended, whether or not they failed. */
export function makeQueue() {
  let last: Promise<unknown> = Promise.resolve();
  return <Answer>(work: () => Answer | Promise<Answer>) => {
    const done = last.then(work);
    last = done.catch(() => {});
    return done;
  };
}
