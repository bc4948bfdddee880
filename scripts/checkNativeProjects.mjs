#!/usr/bin/env node
// Generates the phone projects from app.json in a temporary folder. Checks that they have the permissions and
// descriptions that app/platform needs, and nothing that the stores refuse.
import {
  copyFileSync,
  existsSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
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
    push: ['android.permission.POST_NOTIFICATIONS', "apply plugin: 'com.google.gms.google-services'"],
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
    // The compiled modules that Expo ships lack our patches.
    imagePicker: ['NSPhotoLibraryUsageDescription', '"EXPO_USE_PRECOMPILED_MODULES": "false"'],
    links: ['<string>tel</string>'],
    // iOS 27 starts no application without scenes.
    phone: ['NSMotionUsageDescription', '<key>UIApplicationSceneManifest</key>', 'ExpoReactNativeFactoryProvider'],
    push: ['aps-environment'],
    socialShare: ['<string>weixin</string>', '<string>weixinULAPI</string>'],
    wifi: [
      'NSLocationWhenInUseUsageDescription',
      'com.apple.developer.networking.HotspotConfiguration',
      'com.apple.developer.networking.wifi-info',
    ],
  },
};

/** Permissions that the application doesn't need, and addresses that only Apple may use. */
const refused = {
  android: ['"android.permission.READ_MEDIA_IMAGES"', '"android.permission.SYSTEM_ALERT_WINDOW"'],
  ios: ['<string>App-Prefs</string>', '<string>prefs</string>'],
};

const { dependencies } = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8'));
const inPackages = (path) =>
  Object.keys(dependencies)
    .map((name) => join(root, 'node_modules', name, path))
    .filter(existsSync);

const MANIFEST = 'android/src/main/AndroidManifest.xml';

/**
 * Joins the application's manifest with those of its packages, as Gradle does, without the permissions that it removes.
 */
const joinManifests = (own) => {
  const all = [own, ...inPackages(MANIFEST).map((path) => readFileSync(path, 'utf8'))].join('\n');
  const removed = [...own.matchAll(/<uses-permission android:name="([^"]+)" tools:node="remove"/g)].map(
    ([, name]) => name,
  );
  return removed.reduce((text, name) => text.replaceAll(`"${name}"`, '""'), all);
};

const complain = (text) => {
  console.log(text);
  process.exitCode = 1;
};

// Android's own libraries refuse a package that is compiled for an older system than the project.
for (const path of inPackages('android/build.gradle')) {
  const [line = ''] = /^\s*compileSdk.*/m.exec(readFileSync(path, 'utf8')) ?? [];
  if (line && !/['"]compileSdkVersion['"]/.test(line)) complain(`${path} doesn't ask the project: ${line.trim()}`);
}

// If two packages have a file of the same name, Android uses one of them for both.
const resources = inPackages('android/src/main/res').flatMap((path) => readdirSync(path, { recursive: true }));
const twice = resources.filter((name, index) => /^xml\W/.test(name) && resources.indexOf(name) !== index);
for (const name of twice) complain(`Two packages bring ${name}`);

const folder = mkdtempSync(join(tmpdir(), 'phones-'));
try {
  for (const name of ['package.json', 'app.json', 'app.config.js']) copyFileSync(join(root, name), join(folder, name));
  for (const name of ['app', 'node_modules', 'src']) symlinkSync(join(root, name), join(folder, name), 'junction');
  writeFileSync(join(folder, 'push.json'), '{}');
  // The edition with the most permissions.
  const env = { CI: '1', ANDROID_PUSH_FILE: './push.json', EXPO_PUBLIC_SETTINGS: '{"edition":"default"}' };
  const { code, output } = await tool('expo', ['prebuild', '--no-install'], { cwd: folder, env });
  if (code) throw new Error(output);

  const read = (...path) => readFileSync(join(folder, ...path), 'utf8');
  const name = JSON.parse(read('app.json')).expo.name.replaceAll(' ', '');
  const found = {
    android: joinManifests(read('android/app/src/main/AndroidManifest.xml')) + read('android/app/build.gradle'),
    ios: [
      read('ios', name, 'Info.plist'),
      read('ios', name, `${name}.entitlements`),
      read('ios', name, 'AppDelegate.swift'),
      read('ios', 'Podfile.properties.json'),
    ].join('\n'),
  };
  for (const [system, modules] of Object.entries(needs)) {
    for (const [module, wanted] of Object.entries(modules)) {
      for (const one of wanted.filter((text) => !found[system].includes(text))) {
        complain(`${system}: app/platform/${module} needs ${one}`);
      }
    }
    for (const value of refused[system].filter((text) => found[system].includes(text))) {
      complain(`${system}: must not ask for ${value}`);
    }
  }
} catch (error) {
  complain(error.message);
} finally {
  rmSync(folder, { recursive: true, force: true });
}
