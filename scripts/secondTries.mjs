// On a busy machine each test gets a second try. One that needs it may show a race in the application, so `npm test`
// names it.
import { existsSync, readFileSync } from 'node:fs';
import { relative } from 'node:path';
import { root } from './workshop.mjs';

const readReport = (file) => (existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : undefined);

/** Returns an error in one line, without colours and stack. */
const inOneLine = (error = '') =>
  error
    // biome-ignore lint/suspicious/noControlCharactersInRegex: Colours begin with this character.
    .replace(/\u001b\[\d+m/g, '')
    .replace(/\n\s+at .*/s, '')
    .replace(/\s+/g, ' ')
    .slice(0, 300);

/** Returns the unit tests that passed at their second try. `file`: what `jest --json --outputFile` wrote. */
export const secondTriesOfJest = (file) =>
  (readReport(file)?.testResults ?? []).flatMap(({ name: path, assertionResults }) =>
    assertionResults
      .filter(({ status, invocations }) => status === 'passed' && invocations > 1)
      .map(({ fullName, retryReasons }) => `${relative(root, path)} › ${fullName}: ${inOneLine(retryReasons?.[0])}`),
  );

const specsIn = (suite) => [...(suite.specs ?? []), ...(suite.suites ?? []).flatMap(specsIn)];

/** Returns the same of the browser tests. `file`: what Playwright's reporter `json` wrote. */
export const secondTriesOfPlaywright = (file) =>
  (readReport(file)?.suites ?? [])
    .flatMap(specsIn)
    .flatMap(({ title, file: spec, tests }) =>
      tests
        .filter(({ status }) => status === 'flaky')
        .map(({ results }) => `${spec} › ${title}: ${inOneLine(results[0]?.error?.message)}`),
    );
