// Shared by the practice pages: the program's bridge, if there is one, and an area for output.
export const bridge = {
  call: (name, data) => (globalThis.quon ? quon.call(name, data) : Promise.reject(new Error('no bridge here'))),
  on: (name, hear) => globalThis.quon?.on?.(name, hear),
};
export function say(text) {
  const line = document.createElement('li');
  line.textContent = text;
  document.querySelector('#said').prepend(line);
}
/** Sends a request over the bridge, and shows the answer and how long it took. */
export async function ask(name, data) {
  const began = performance.now();
  const answer = await bridge.call(name, data).catch(error => `failed: ${error.message}`);
  say(`${name}: ${JSON.stringify(answer)} (${Math.round(performance.now() - began)} ms)`);
  return answer;
}
/** Adds a row of buttons, given by their labels and functions. */
export function addButtons(actions) {
  for (const [text, run] of Object.entries(actions)) {
    const button = document.createElement('button');
    button.textContent = text;
    button.onclick = run;
    document.querySelector('#buttons').append(button);
  }
}
