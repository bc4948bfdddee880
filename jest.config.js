const preset = require('jest-expo/jest-preset');

const [sources] = Object.keys(preset.transform).filter((pattern) => preset.transform[pattern][0] === 'babel-jest');
const [babel, options] = preset.transform[sources];
const plugins = ['laterImports', 'moduleMemory'].map((name) => require.resolve(`./app/testing/${name}.js`));

module.exports = {
  preset: 'jest-expo',
  transform: {
    ...preset.transform,
    [sources]: [babel, { ...options, plugins }],
  },
  testPathIgnorePatterns: ['/node_modules/', '/e2e/', '/dist/'],
  modulePathIgnorePatterns: ['/dist/'],
  setupFiles: ['fake-indexeddb/auto'],
  setupFilesAfterEnv: ['<rootDir>/app/testing/browserFetch.js', '<rootDir>/app/testing/secondTry.js'],
  testSequencer: '<rootDir>/app/testing/longestFirst.js',
  // On a busy machine a test may take long and still be right.
  testTimeout: 30000,
  moduleNameMapper: {
    '^axios$': 'axios/dist/node/axios.cjs',
    '^d3-hierarchy$': '<rootDir>/node_modules/d3-hierarchy/dist/d3-hierarchy.js',
    // Tests run on the simulated phone.
    '^#/platform/([^/]+)$': '<rootDir>/app/platform/$1/index.web',
    '^#/(.*)$': '<rootDir>/app/$1',
  },
  transformIgnorePatterns: [
    '/node_modules/(?!((jest-)?react-native|@react-native(-community)?|expo(nent)?|@expo(nent)?/.*|@react-navigation/.*|react-native-svg|@noble|react-redux|idb-keyval|@shopify))',
  ],
};
