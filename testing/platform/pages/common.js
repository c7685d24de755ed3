// What the practice pages share: the program's bridge, if they have one, and a place to write to.
export const bridge = {
  call: (name, data) => (globalThis.quon ? quon.call(name, data) : Promise.reject(new Error('no bridge here'))),
  on: (name, hear) => globalThis.quon?.on?.(name, hear),
};
export function say(text) {
  const line = document.createElement('li');
  line.textContent = text;
  document.querySelector('#said').prepend(line);
}
/** Asks the bridge and says what came, and after how long. */
export async function ask(name, data) {
  const began = performance.now();
  const answer = await bridge.call(name, data).catch(error => `failed: ${error.message}`);
  say(`${name}: ${JSON.stringify(answer)} (${Math.round(performance.now() - began)} ms)`);
  return answer;
}
/** A row of buttons: what each is called, and what it does. */
export function addButtons(actions) {
  for (const [text, run] of Object.entries(actions)) {
    const button = document.createElement('button');
    button.textContent = text;
    button.onclick = run;
    document.querySelector('#buttons').append(button);
  }
}
