module.exports = { ...require('./jest.config.js'), testMatch: ['**/*.bench.ts'], verbose: false };
