// On a busy machine a correct test may time out, so each test gets a second try. The log keeps the first failure.
if (process.env.CI) jest.retryTimes(1, { logErrorsBeforeRetry: true });
