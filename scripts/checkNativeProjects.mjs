#!/usr/bin/env node
// Generates the phone projects from app.json in a temporary folder, and looks whether what app/platform does on a phone
// is allowed and described there.
import { copyFileSync, existsSync, mkdtempSync, readFileSync, rmSync, symlinkSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { root, tool } from './workshop.mjs';

const needs = {
  android: {
    appInstaller: ['android.permission.REQUEST_INSTALL_PACKAGES'],
    camera: ['android.permission.CAMERA'],
    http: ['android:usesCleartextTraffic="true"'],
    links: ['android:scheme="https"', 'android:scheme="tel"'],
    measurement: ['android.permission.INTERNET'],
    phone: ['android.permission.VIBRATE'],
    push: ['android.permission.POST_NOTIFICATIONS'],
    screenshot: ['android.permission.DETECT_SCREEN_CAPTURE'],
    socialShare: ['<package android:name="com.tencent.mm"', 'android:name=".wxapi.WXEntryActivity"'],
    wifi: [
      'android.permission.ACCESS_FINE_LOCATION',
      'android.permission.ACCESS_NETWORK_STATE',
      'android.permission.ACCESS_WIFI_STATE',
      'android.permission.CHANGE_NETWORK_STATE',
      'android.permission.CHANGE_WIFI_STATE',
      '<package android:name="com.android.settings"',
    ],
  },
  ios: {
    album: ['NSPhotoLibraryAddUsageDescription'],
    camera: ['NSCameraUsageDescription'],
    http: ['NSAllowsLocalNetworking', 'NSLocalNetworkUsageDescription'],
    imagePicker: ['NSPhotoLibraryUsageDescription'],
    links: ['<string>tel</string>'],
    phone: ['NSMotionUsageDescription'],
    push: ['aps-environment'],
    socialShare: ['<string>weixin</string>', '<string>weixinULAPI</string>'],
    wifi: [
      'NSLocationWhenInUseUsageDescription',
      'com.apple.developer.networking.HotspotConfiguration',
      'com.apple.developer.networking.wifi-info',
      '<string>App-Prefs</string>',
    ],
  },
};

const MANIFEST = 'android/src/main/AndroidManifest.xml';

/** The application's manifest joined with those of its packages, as Gradle does, without what it takes out. */
const joinManifests = (own) => {
  const { dependencies } = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8'));
  const paths = Object.keys(dependencies).map((name) => join(root, 'node_modules', name, MANIFEST));
  const all = [own, ...paths.filter(existsSync).map((path) => readFileSync(path, 'utf8'))].join('\n');
  const removed = [...own.matchAll(/<uses-permission android:name="([^"]+)" tools:node="remove"/g)].map(
    ([, name]) => name,
  );
  return removed.reduce((text, name) => text.replaceAll(`"${name}"`, '""'), all);
};

const folder = mkdtempSync(join(tmpdir(), 'phones-'));
try {
  for (const name of ['package.json', 'app.json']) copyFileSync(join(root, name), join(folder, name));
  for (const name of ['app', 'node_modules', 'src']) symlinkSync(join(root, name), join(folder, name), 'junction');
  const { code, output } = await tool('expo', ['prebuild', '--no-install'], { cwd: folder, env: { CI: '1' } });
  if (code) throw new Error(output);

  const read = (...path) => readFileSync(join(folder, ...path), 'utf8');
  const name = JSON.parse(read('app.json')).expo.name.replaceAll(' ', '');
  const found = {
    android: joinManifests(read('android/app/src/main/AndroidManifest.xml')),
    ios: read('ios', name, 'Info.plist') + read('ios', name, `${name}.entitlements`),
  };
  for (const [system, modules] of Object.entries(needs)) {
    for (const [module, wanted] of Object.entries(modules)) {
      for (const one of wanted.filter((text) => !found[system].includes(text))) {
        console.log(`${system}: app/platform/${module} needs ${one}`);
        process.exitCode = 1;
      }
    }
  }
} catch (error) {
  console.log(error.message);
  process.exitCode = 1;
} finally {
  rmSync(folder, { recursive: true, force: true });
}
