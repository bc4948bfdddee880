const { join } = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');

const root = join(__dirname, '../../..');
const config = getDefaultConfig(__dirname);
config.watchFolders = [join(root, 'node_modules')];
config.resolver.nodeModulesPaths = [join(root, 'node_modules')];
config.transformer.getTransformOptions = require(join(root, 'metro.config.js')).transformer.getTransformOptions;
module.exports = config;
