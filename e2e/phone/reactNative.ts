/*
 * Answers the calls that the application makes to React Native's native side, so that its bundle
 * runs without a phone. Fixed facts such as sizes and versions are constants, while questions
 * about the connection and Wi-Fi go through `Air` to the simulator on each call. HTTP results come
 * back as events through `emit`. Socket events and the ends of animations are put on the phone's
 * clock, so they come only while `PhoneClock.next` is being run.
 */
import type { Air, Request } from './air';
import type { PhoneClock } from './clock';
import { type Offered, type Platform, withOffered } from './offered';
import { type Renderer, safeArea, WINDOW } from './renderer';

type Done = (value?: unknown) => void;
type Emit = (event: string, payload: unknown) => void;
type Wifi = { enabled: boolean; ssid: string; bssid: string; ip: string; level: number; frequency: number };

const display = { ...WINDOW, scale: 3, fontScale: 1, densityDpi: 480 };
const constants = (values: object) => ({ getConstants: () => values });
const always = (value: unknown) => async () => value;
/**
 * Answers a callback at once, before the calling method returns.
 */
const no = (done: Done) => done(false);

const connection = async (air: Air) => {
  const { type, isConnected } = await air.askSurroundings<{ type: string; isConnected: boolean }>('connection');
  const { ssid, bssid, ip, frequency } = await air.askSurroundings<Wifi>('wifi');
  const onWifi = { ssid, bssid, frequency, ipAddress: ip, subnet: '255.255.255.0', linkSpeed: 144 };
  // The Wi-Fi fields are added only on a Wi-Fi connection, although the simulator is asked for
  // them in either case. On a cellular connection, `details` holds nothing but
  // `isConnectionExpensive: true`.
  const details = { isConnectionExpensive: type === 'cellular', ...(type === 'wifi' ? onWifi : {}) };
  return { type, isConnected, isInternetReachable: isConnected, details };
};

const join = async (air: Air, wanted: object) => {
  const { result } = await air.askSurroundings<{ result: string }>('wifi/ask', wanted);
  // Any result but `joined` rejects the promise, with that result as the error's message.
  if (result !== 'joined') throw new Error(result);
};

/** Sends a request, and reports its answer by the events of React Native. */
const send = async (air: Air, emit: Emit, id: number, request: Request, responseType: string) => {
  try {
    const { status, headers, url, body } = await air.exchange(request);
    // The order matters: status and headers first, then the body, then completion, after which the
    // application expects no more for this id.
    emit('didReceiveNetworkResponse', [id, status, headers, url]);
    // Events carry text, so a body of any other response type, such as a picture, travels as
    // base64.
    emit('didReceiveNetworkData', [id, body.toString(responseType === 'text' ? 'utf8' : 'base64')]);
    // An empty text in the second place means success. The last value says whether the request
    // timed out.
    emit('didCompleteNetworkResponse', [id, '', false]);
  } catch (error) {
    // A failed exchange becomes a completion with an error text. Callers don't await `send`, so a
    // rejection would otherwise reach nobody, and the application would wait on.
    emit('didCompleteNetworkResponse', [id, `${error}`, false]);
  }
};

/** Returns the module that sends requests. On an iPhone the native side numbers them, on Android the application. */
const makeNetworking = (platform: Platform, air: Air, emit: Emit) => {
  // Used only on an iPhone. Ids start at 1, and each call of `makeNetworking` counts anew.
  let lastId = 0;
  return platform === 'ios'
    ? {
        // On an iPhone the native side numbers the requests.
        sendRequest: (query: Request & { responseType: string }, onStart: (id: number) => void) => {
          const id = ++lastId;
          // Has to come before `send`, so that the application knows the id when the first event
          // for it arrives.
          onStart(id);
          void send(air, emit, id, query, query.responseType);
        },
      }
    : {
        // Headers arrive as pairs and become an object, as `Air` expects. If a name comes twice in
        // the same spelling, the last pair wins.
        sendRequest: (
          method: string,
          url: string,
          id: number,
          headers: [string, string][],
          data: Request['data'],
          responseType: string,
        ) => void send(air, emit, id, { method, url, headers: Object.fromEntries(headers), data }, responseType),
      };
};

/** Sockets that open, but never receive anything. */
const sockets = (clock: PhoneClock, emit: Emit) => ({
  connect: (id: number, remoteAddress: string, remotePort: number) => {
    const ends = { localAddress: '192.168.110.9', localPort: 40000, remoteAddress, remotePort, remoteFamily: 'IPv4' };
    // Reports the opening 5 ms later by the phone's clock, which gives the application time to
    // attach its listeners after `connect` returns.
    clock.after(() => emit('connect', { id, connection: ends }), 5);
  },
  // The close is reported by a timer too, not during the call itself.
  destroy: (id: number) => void clock.after(() => emit('close', { id, error: false })),
});

/** Returns stand-ins for the native modules of React Native and other packages: a phone in a simulated room. */
const makeModules = (
  platform: Platform,
  air: Air,
  clock: PhoneClock,
  renderer: Renderer,
  emit: Emit,
): Record<string, object> => ({
  AccessibilityInfo: { isReduceMotionEnabled: no, isTouchExplorationEnabled: no },
  AccessibilityManager: { getCurrentReduceMotionState: no, getCurrentVoiceOverState: no },
  Appearance: { getColorScheme: () => 'light' },
  AppState: {
    ...constants({ initialAppState: 'active' }),
    getCurrentAppState: (done: Done) => done({ app_state: 'active' }),
  },
  BlobModule: constants({ BLOB_URI_SCHEME: 'content', BLOB_URI_HOST: 'blobs' }),
  DeviceEventManager: {},
  DeviceInfo: constants({
    Dimensions: { window: display, screen: display, windowPhysicalPixels: display, screenPhysicalPixels: display },
  }),
  ExceptionsManager: {},
  FileReaderModule: {},
  I18nManager: constants({ isRTL: false, doLeftAndRightSwapInRTL: true }),
  ImageLoader: { getSize: always([100, 100]), prefetchImage: always(true) },
  IntentAndroid: { getInitialURL: always(null), openURL: always(true) },
  KeyboardObserver: {},
  LinkingManager: { getInitialURL: always(null), openURL: always(true) },
  [platform === 'ios' ? 'NativeAnimatedTurboModule' : 'NativeAnimatedModule']: {
    // Skips the movement: after 16 ms, about one frame, the animation is reported as finished at
    // its target value. Without this call of `end`, code that waits for an animation would never
    // continue.
    startAnimatingNode: (_id: number, _node: number, config: { toValue: number }, end: Done) =>
      void clock.after(() => end({ finished: true, value: config.toValue }), 16),
  },
  NativeDOMCxx: renderer.document,
  NativeReactNativeFeatureFlagsCxx: {},
  NativeMicrotasksCxx: { queueMicrotask },
  Networking: makeNetworking(platform, air, emit),
  PlatformConstants: constants({
    Version: 35,
    Release: '15',
    osVersion: '18.0',
    interfaceIdiom: 'phone',
    reactNativeVersion: { major: 0, minor: 85, patch: 3 },
  }),
  RNCNetInfo: { getCurrentState: () => connection(air) },
  RNCSafeAreaContext: constants({ initialWindowMetrics: safeArea }),
  RNCWebViewModule: {},
  RNSVGRenderableModule: {},
  RNSVGSvgViewModule: {},
  RNViewShot: {},
  SoundManager: {},
  SourceCode: constants({ scriptURL: 'file:///index.bundle' }),
  StatusBarManager: { ...constants({ HEIGHT: 24 }), getHeight: (done: Done) => done({ height: 47 }) },
  TcpSockets: sockets(clock, emit),
  UIManager: constants({}),
  Vibration: {},
  WebSocketModule: {},
  Wechat: {
    ...constants({}),
    registerApp: () => {},
    // The first argument is the fault, so null with false is a proper answer: the application
    // isn't installed.
    isWechatInstalled: (done: (fault: null, isThere: boolean) => void) => done(null, false),
  },
  WifiManager: {
    // Asks afresh on each call, so a change in the simulated room shows at the next question.
    isEnabled: async () => (await air.askSurroundings<Wifi>('wifi')).enabled,
    loadWifiList: () => air.askSurroundings('wifi/scan'),
    reScanAndLoadWifiList: () => air.askSurroundings('wifi/scan'),
    getCurrentSignalStrength: async () => (await air.askSurroundings<Wifi>('wifi')).level,
    connectToProtectedWifiSSID: (wanted: object) => join(air, wanted),
    forceWifiUsageWithOptions: always(null),
  },
});

/**
 * Returns stand-ins for the native modules of React Native and of packages in its style. Unlisted modules are missing.
 */
export const nativeModules = (offered: Offered, ...given: Parameters<typeof makeModules>): Record<string, object> => {
  // Here the answers decide which modules exist, and `offered` only adds idle methods to them. The
  // outer function receives a method's name, and the inner one is the method, which returns
  // undefined and not a promise. A module without an entry in `offered` keeps just the methods
  // listed above.
  const modules = Object.entries(makeModules(...given)).map(([name, module]) => [
    name,
    withOffered(module, offered.get(name), () => () => {}),
  ]);
  return Object.fromEntries(modules);
};
