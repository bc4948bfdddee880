// What reads codes on iPhones is a package beside the camera's. With the Ruby that comes with macOS it is left out, and
// nobody is told: the camera then shows its picture, and no code is ever read.
const { withPodfile } = require('expo/config-plugins');

const RUBY_CHECK =
  "raise 'Install CocoaPods with Ruby 2.7 or newer: otherwise no iPhone reads a code' if RUBY_VERSION < '2.7'\n";

module.exports = (config) =>
  withPodfile(config, (given) => {
    const { contents } = given.modResults;
    if (!contents.includes(RUBY_CHECK)) given.modResults.contents = RUBY_CHECK + contents;
    return given;
  });
