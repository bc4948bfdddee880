const Sequencer = require('@jest/test-sequencer').default;

/**
 * Starts the longest test files first, so that no processor waits for the last one. Jest knows from earlier runs how long
 * each takes. On a fresh checkout it starts the largest, but those of this folder are small and take longest.
 */
module.exports = class extends Sequencer {
  sort(tests) {
    const sortedTests = super.sort(tests);
    const isLong = ({ path, duration }) => duration === undefined && path.startsWith(__dirname);
    return [...sortedTests.filter(isLong), ...sortedTests.filter((test) => !isLong(test))];
  }
};
