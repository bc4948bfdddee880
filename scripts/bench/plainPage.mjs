// Opens a page in a browser without the driver of the browser tests. That driver copies each answer that a page gets,
// which takes longer for a long answer than the application itself needs.
import { spawn } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';

/** Within this time the application ignores a press on what the last press has opened. */
export const DOUBLE_PRESS_MS = 400;

const TIMEOUT_MS = 20000;

/** Runs in the page. Returns the last button whose name begins with `name`. */
const buttonOf = (name) =>
  [...document.querySelectorAll('[role="button"]')].findLast((one) =>
    (one.getAttribute('aria-label') ?? one.textContent).startsWith(name),
  );

/**
 * Starts a browser and opens a page in it. Returns functions that work in the page, without a test tool, which would
 * slow it down.
 */
export const openPlainPage = async (browser, url) => {
  const folder = mkdtempSync(join(tmpdir(), 'page-'));
  const options = ['--headless=new', '--no-sandbox', '--no-first-run', '--remote-debugging-pipe'];
  const child = spawn(browser, [...options, `--user-data-dir=${folder}`, 'about:blank'], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
  });
  const [, , , questions, answers] = child.stdio;
  const pendingAnswers = new Map();
  let unfinishedMessage = '';
  answers.setEncoding('utf8').on('data', (text) => {
    const messages = `${unfinishedMessage}${text}`.split('\0');
    unfinishedMessage = messages.pop();
    for (const message of messages.map(JSON.parse)) pendingAnswers.get(message.id)?.(message);
  });
  let session;
  const sendCommand = async (method, params = {}) => {
    const id = pendingAnswers.size + 1;
    const answer = new Promise((resolve) => pendingAnswers.set(id, resolve));
    questions.write(`${JSON.stringify({ id, method, params, sessionId: session })}\0`);
    const { result, error } = await answer;
    if (error) throw new Error(error.message);
    return result;
  };
  const { targetInfos } = await sendCommand('Target.getTargets');
  const { targetId } = targetInfos.find(({ type }) => type === 'page');
  session = (await sendCommand('Target.attachToTarget', { targetId, flatten: true })).sessionId;
  const phone = { width: 390, height: 844, deviceScaleFactor: 1, mobile: false };
  await sendCommand('Emulation.setDeviceMetricsOverride', phone);
  await sendCommand('Page.navigate', { url });

  /** Runs a function in the page, where it can call `buttonOf`. */
  const evaluate = async (work, ...given) => {
    const expression = `{ const buttonOf = ${buttonOf}; (${work})(...${JSON.stringify(given)}) }`;
    const { result, exceptionDetails } = await sendCommand('Runtime.evaluate', {
      ...{ expression, awaitPromise: true, returnByValue: true },
    });
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
    return result.value;
  };
  const waitFor = async (work, ...given) => {
    for (const end = Date.now() + TIMEOUT_MS; Date.now() < end; await pause(100)) {
      if (await evaluate(work, ...given).catch(() => false)) return;
    }
    throw new Error(`The page never had ${given}`);
  };
  return {
    evaluate,
    reload: () => sendCommand('Page.reload'),
    waitForButton: (name) => waitFor((wanted) => !!buttonOf(wanted), name),
    press: async (name) => {
      await waitFor((wanted) => !!buttonOf(wanted), name);
      await evaluate((wanted) => buttonOf(wanted).click(), name);
    },
    fill: async (label, value) => {
      await waitFor((wanted) => !!document.querySelector(`input[placeholder="${wanted}"]`), label);
      await evaluate(
        (wanted, text) => {
          const input = document.querySelector(`input[placeholder="${wanted}"]`);
          Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value').set.call(input, text);
          input.dispatchEvent(new Event('input', { bubbles: true }));
        },
        label,
        value,
      );
    },
    close: async () => {
      const exit = new Promise((resolve) => child.once('exit', resolve));
      child.kill();
      await exit;
      rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
    },
  };
};
