// Prepares the phone projects for WeChat's answers: on Android by an activity of a fixed name, on iPhones by a URL scheme and a
// universal link from the settings of the build.
const { mkdirSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const {
  AndroidConfig,
  withAndroidManifest,
  withDangerousMod,
  withEntitlementsPlist,
  withInfoPlist,
} = require('expo/config-plugins');

const activity = (id) => `package ${id}.wxapi;

import android.app.Activity;
import android.content.Intent;
import android.os.Bundle;

public class WXEntryActivity extends Activity {
  @Override
  protected void onCreate(Bundle state) {
    super.onCreate(state);
    Intent answer = new Intent("com.hector.nativewechat.ACTION_REDIRECT_INTENT");
    sendBroadcast(answer.setPackage(getPackageName()).putExtra("intent", getIntent()));
    finish();
  }
}
`;

const withActivity = (config) => {
  const id = config.android.package;
  withAndroidManifest(config, (given) => {
    const main = AndroidConfig.Manifest.getMainApplicationOrThrow(given.modResults);
    const entry = {
      'android:name': '.wxapi.WXEntryActivity',
      'android:exported': 'true',
      'android:launchMode': 'singleTask',
      'android:taskAffinity': id,
      'android:theme': '@android:style/Theme.Translucent.NoTitleBar',
    };
    // The activity exists already if the project is generated again.
    main.activity = [...main.activity.filter(({ $ }) => $['android:name'] !== entry['android:name']), { $: entry }];
    return given;
  });
  return withDangerousMod(config, [
    'android',
    (given) => {
      const folder = join(given.modRequest.platformProjectRoot, 'app/src/main/java', ...id.split('.'), 'wxapi');
      mkdirSync(folder, { recursive: true });
      writeFileSync(join(folder, 'WXEntryActivity.java'), activity(id));
      return given;
    },
  ]);
};

const withLinks = (config, { ovraAppID, webPages: { universalLink } = {} }) => {
  if (ovraAppID) {
    withInfoPlist(config, (given) => {
      given.modResults.CFBundleURLTypes.push({ CFBundleURLName: 'weixin', CFBundleURLSchemes: [ovraAppID] });
      return given;
    });
  }
  if (!universalLink) return config;
  return withEntitlementsPlist(config, (given) => {
    given.modResults['com.apple.developer.associated-domains'] = [`applinks:${new URL(universalLink).hostname}`];
    return given;
  });
};

module.exports = (config) => withLinks(withActivity(config), JSON.parse(process.env.EXPO_PUBLIC_SETTINGS || '{}'));
