/** What depends on the build. Everything else stands in app.json. */
module.exports = ({ config }) => {
  const { ANDROID_PUSH_FILE, EXPO_PUBLIC_SETTINGS } = process.env;
  const { edition = 'intl' } = JSON.parse(EXPO_PUBLIC_SETTINGS || '{}');
  const android = { ...config.android };
  // Google's service for push messages gives it for the application's name, as google-services.json.
  if (ANDROID_PUSH_FILE) android.googleServicesFile = ANDROID_PUSH_FILE;
  // The international editions come from Google's store, which refuses who installs updates by himself.
  if (!/intl/i.test(edition)) android.permissions = ['android.permission.REQUEST_INSTALL_PACKAGES'];
  return { ...config, android };
};
