/// <reference types="node" />
import type { Edition } from '../../app/core/settings';
import { Air } from './air';
import { PhoneClock } from './clock';
import { runBundle } from './engine';
import { type Kept, makeExpo } from './expo';
import { offeredMethods, type Platform } from './offered';
import { nativeModules } from './reactNative';
import { Renderer, textOf, type View } from './renderer';

type PhoneOptions = { simulator: string; edition: Edition; platform?: Platform; kept?: Kept };

/** What React Native registers to be called from its native side. */
type Callable = Record<string, (...given: unknown[]) => void>;

const CODE_FAULT = /\b(Type|Reference)Error\b|is not a function|is not defined|of undefined/;

/** By the phone's clock. */
const TIMEOUT_MS = 60000;
/** Presses this far apart, in points, are at different places. */
const FINGERTIP = 44;

/** Runs the application's bundle, with stand-ins for native modules. PHONE_LOG=1 prints what the application logs. */
export class Phone {
  private readonly clock = new PhoneClock();
  private readonly air: Air;
  private readonly faults: string[] = [];
  private readonly fail = (fault: string) => void this.faults.push(fault);
  private readonly renderer = new Renderer(this.clock, this.fail);
  private readonly callable: Record<string, () => Callable> = {};
  private readonly kept: Kept;

  constructor(private readonly options: PhoneOptions) {
    const { simulator, edition, platform = 'android', kept } = options;
    this.air = new Air(simulator, this.fail);
    this.kept = kept ?? { storage: new Map(), secure: new Map() };
    const offered = offeredMethods(platform);
    const modules = nativeModules(offered, platform, this.air, this.clock, this.renderer, this.emit);
    runBundle(platform, this.clock, {
      __SETTINGS__: { simulator, edition },
      expo: makeExpo(offered, this.kept),
      nativeFabricUIManager: this.renderer.manager,
      nativeLoggingHook: this.log,
      nativeModuleProxy: modules,
      RN$Bridgeless: true,
      RN$useAlwaysAvailableJSErrorHandling: true,
      RN$handleException: (error: Error) => this.fail(error.stack ?? `${error}`),
      RN$registerCallableModule: (name: string, make: () => Callable) => {
        this.callable[name] = make;
      },
      RN$LegacyInterop_UIManager_getConstants: () => ({}),
      RN$LegacyInterop_UIManager_getConstantsForViewManager: () => ({ Commands: {}, NativeProps: {} }),
      RN$LegacyInterop_UIManager_getDefaultEventTypes: () => ({}),
      __nativeComponentRegistry__hasComponent: () => true,
    });
    this.throwFaults();
    this.callable.AppRegistry?.().runApplication?.('main', { rootTag: 1, initialProps: {}, fabric: true });
  }

  private readonly emit = (event: string, payload?: unknown) =>
    this.callable.RCTDeviceEventEmitter?.().emit?.(event, payload);

  /** An error in the code is a fault even if the application catches and logs it. */
  private readonly log = (text: string) => {
    if (process.env.PHONE_LOG) console.log(text);
    if (CODE_FAULT.test(text)) this.fail(text);
  };

  private throwFaults() {
    if (this.faults.length) throw new Error(this.faults.join('\n'));
  }

  private texts() {
    return this.renderer.views().flatMap((view) => (view.name === 'RCTText' ? [textOf(view)] : []));
  }

  /** Runs the phone until `look` finds something. Throws if that takes too long. */
  private async until<Found>(what: string, look: () => Found | undefined): Promise<Found> {
    const end = this.clock.now + TIMEOUT_MS;
    for (;;) {
      const found = look();
      this.throwFaults();
      if (found) return found;
      if (this.clock.now > end) throw new Error(`No ${what} on the screen, but:\n${this.texts().join('\n')}`);
      await this.clock.next(this.air.waiting > 0);
    }
  }

  private async pass(time: number) {
    const end = this.clock.now + time;
    await this.until('end', () => this.clock.now >= end);
  }

  /** Returns the last view with this name, which is the one in front. */
  private find(name: string | RegExp, nameOf: (view: View) => unknown): Promise<View> {
    const fits = (text: unknown) => (typeof name === 'string' ? text === name : name.test(`${text ?? ''}`));
    const isView = (view: View) => view.name !== 'RCTRawText' && fits(nameOf(view));
    return this.until(`${name}`, () => this.renderer.views().findLast(isView));
  }

  /** Waits until this text is on the screen. */
  async see(text: string | RegExp): Promise<void> {
    await this.find(text, (view) => (view.name === 'RCTText' ? textOf(view) : undefined));
  }

  async press(name: string | RegExp): Promise<void> {
    const view = await this.find(name, (one) => one.props.accessibilityLabel ?? textOf(one));
    // Each control has a place of its own: a second press at the same place may be ignored.
    const place = { pageX: 5, pageY: view.tag * FINGERTIP };
    const touch = () => ({ identifier: 0, ...place, target: view.tag, timestamp: this.clock.now });
    const begun = touch();
    this.renderer.happen(view, 'topTouchStart', { ...begun, touches: [begun], changedTouches: [begun] });
    await this.pass(50);
    const ended = touch();
    this.renderer.happen(view, 'topTouchEnd', { ...ended, touches: [], changedTouches: [ended] });
    // Let animations end.
    await this.pass(500);
  }

  async fill(field: string | RegExp, text: string): Promise<void> {
    const nameOf = ({ name, props }: View) => (/TextInput/.test(name) ? props.accessibilityLabel : undefined);
    const view = await this.find(field, nameOf);
    this.renderer.happen(view, 'topFocus');
    this.renderer.happen(view, 'topChange', { text, eventCount: 1 });
    await this.pass(500);
  }

  /** Presses the system's own back button. */
  async goBack(): Promise<void> {
    this.emit('hardwareBackPress');
    await this.pass(500);
  }

  /** Restarts the application on the same phone. */
  restart(): Phone {
    return new Phone({ ...this.options, kept: this.kept });
  }
}
