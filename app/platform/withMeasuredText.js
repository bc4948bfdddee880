// Since Android 15 a TextView breaks its lines by what the letters cover, and React Native measures by how far they lead: where
// the last one reaches beyond that, the last word of a text would stand on a line that nobody sees.
const { AndroidConfig, withAndroidStyles } = require('expo/config-plugins');

const { assignStylesValue, getAppThemeGroup } = AndroidConfig.Styles;
const style = { name: 'MeasuredText', parent: 'Widget.AppCompat.TextView' };

module.exports = (config) =>
  withAndroidStyles(config, (given) => {
    const inTheme = {
      add: true,
      parent: getAppThemeGroup(),
      name: 'android:textViewStyle',
      value: `@style/${style.name}`,
    };
    const inStyle = { add: true, parent: style, name: 'android:useBoundsForWidth', value: 'false' };
    given.modResults = [inTheme, inStyle].reduce(assignStylesValue, given.modResults);
    return given;
  });
