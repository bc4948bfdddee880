// iPhones read codes with a package of their own, beside that of the camera. With the Ruby that comes with macOS, it is left
// out without an error: the camera then shows a picture, but never reads a code.
const { withPodfile } = require('expo/config-plugins');

const RUBY_CHECK =
  "raise 'Install CocoaPods with Ruby 2.7 or newer: otherwise no iPhone reads a code' if RUBY_VERSION < '2.7'\n";

module.exports = (config) =>
  withPodfile(config, (given) => {
    const { contents } = given.modResults;
    if (!contents.includes(RUBY_CHECK)) given.modResults.contents = RUBY_CHECK + contents;
    return given;
  });
