// Since Android 15, a TextView breaks its lines by the space that the letters cover, while React Native measures how far they
// advance. If the last letter covers more, the last word of a text would move to a line that isn't visible.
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
