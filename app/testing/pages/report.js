/** Prints one line for each fault that the pages have, the most serious first. */
module.exports = class {
  onRunComplete(_, { testResults }) {
    const tests = testResults.flatMap((file) => [
      { fullName: file.testFilePath, failureMessages: file.testExecError ? [file.testExecError.message] : [] },
      ...file.testResults,
    ]);
    const lines = tests.flatMap(({ fullName, failureMessages }) =>
      failureMessages.flatMap((text) => {
        const found = text.match(/^(Error: )?\d .*/gm);
        return found?.map((line) => line.replace(/^Error: /, '')) ?? [`0 ${fullName}: ${text.split('\n', 1)[0]}`];
      }),
    );
    console.log(
      lines
        .sort()
        .map((line) => line.slice(2))
        .join('\n') || 'No page claims what it does not know.',
    );
  }
};
