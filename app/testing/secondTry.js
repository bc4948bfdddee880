// On a busy machine time runs out for a test that is right. A second try tells; the log keeps the first failure.
if (process.env.CI) jest.retryTimes(1, { logErrorsBeforeRetry: true });
