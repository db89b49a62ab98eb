import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';

/* eslint-disable @typescript-eslint/no-explicit-any -- the packager's bridge has no types */

const BRIDGE_SCRIPT = readFileSync(
  'node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js',
  'utf8',
);
/** The native methods that the app calls, by plugin. */
const PLUGIN_METHODS: Record<string, string[]> = {
  App: ['getInfo'],
  Camera: ['chooseFromGallery', 'getPhoto'],
  CapacitorHttp: ['request'],
  Geolocation: ['getCurrentPosition', 'watchPosition', 'clearWatch', 'checkPermissions'],
  Keyboard: ['getResizeMode'],
  Network: ['getStatus'],
  SplashScreen: ['hide'],
  StatusBar: ['hide', 'show'],
};

interface PluginCall {
  callbackId: string;
  pluginId: string;
  methodName: string;
  options: any;
}

/** Runs in the page: mocks the native code of the plugins. */
function simulateNativeSide({ plugins, photo }: { plugins: Record<string, string[]>; photo: string }) {
  const { Capacitor } = window as any;
  const listeners = new Map<string, PluginCall>();
  const settle = (call: PluginCall, data: unknown, error?: unknown, save = false) =>
    Capacitor.fromNative({ ...call, save, success: !error, data, error });
  const emit = (event: string, data: unknown) => {
    const call = listeners.get(event);
    if (call) settle(call, data, undefined, true);
  };
  const position = () => ({
    timestamp: Date.now(),
    coords: { latitude: 16.506, longitude: 80.628, accuracy: 8 },
  });
  /** Session storage key of the open camera call. As on Android, only `getPhoto` survives a restart. */
  const ACTIVITY = 'last activity';
  /** Like the camera plugin, the mock only replies to the latest call for a photo. */
  let lastPhoto: PluginCall | undefined;
  /** Opens a file chooser instead of the camera or gallery. */
  const open = (call: PluginCall, read: (file: File) => Promise<unknown>) => {
    lastPhoto = call;
    const input = Object.assign(document.createElement('input'), { type: 'file' });
    input.onchange = async () => {
      const data = await read(input.files![0]);
      if (lastPhoto) settle(lastPhoto, data);
      lastPhoto = undefined;
    };
    input.click();
    return NEVER;
  };
  const NEVER = new Promise(() => undefined);
  const resized = async (file: File, { width, height, quality }: any) => {
    const picture = await createImageBitmap(file);
    const scale = Math.min(1, width / picture.width, height / picture.height);
    const canvas = document.createElement('canvas');
    [canvas.width, canvas.height] = [picture.width * scale, picture.height * scale];
    canvas.getContext('2d')!.drawImage(picture, 0, 0, canvas.width, canvas.height);
    return canvas.toDataURL('image/jpeg', quality / 100);
  };

  const plugin: Record<string, (call: PluginCall) => unknown> = {
    'App.getInfo': () => ({ name: 'Town', id: 'org.example.town', build: '1', version: '1.0' }),
    'Network.getStatus': () => ({ connected: true, connectionType: 'cellular' }),
    'Geolocation.checkPermissions': () => ({ location: 'granted', coarseLocation: 'granted' }),
    'Geolocation.getCurrentPosition': position,
    'Geolocation.watchPosition': position,
    'Keyboard.getResizeMode': () => Promise.reject({ message: 'not implemented', code: 'UNIMPLEMENTED' }),
    'Camera.getPhoto': (call) => {
      if (call.options.source === 'CAMERA') sessionStorage.setItem(ACTIVITY, JSON.stringify(call));
      return open(call, async (file) => {
        sessionStorage.removeItem(ACTIVITY);
        return { format: 'jpeg', dataUrl: await resized(file, call.options) };
      });
    },
    'Camera.chooseFromGallery': (call) =>
      open(call, async (file) => {
        const [thumbnail, webPath] = [photo.split(',')[1], URL.createObjectURL(file)];
        return { results: [{ type: 0, thumbnail, webPath, saved: false }] };
      }),
    'CapacitorHttp.request': async ({ options: { url, method, headers, data } }) => {
      const reply = await fetch(url, { method, headers, body: data && JSON.stringify(data) });
      return {
        status: reply.status,
        headers: Object.fromEntries(reply.headers),
        url,
        data: await reply.text(),
      };
    },
  };
  (window as any).androidBridge.postMessage = async (text: string) => {
    const call: PluginCall = JSON.parse(text);
    const { pluginId, methodName, options } = call;
    if (methodName === 'addListener') {
      listeners.set(options.eventName, call);
      const pending = options.eventName === 'appRestoredResult' && sessionStorage.getItem(ACTIVITY);
      if (!pending) return;
      sessionStorage.removeItem(ACTIVITY);
      const { options: photoOptions, ...photoCall } = JSON.parse(pending);
      const data = photoOptions.resultType === 'dataUrl' ? { format: 'jpeg', dataUrl: photo } : {};
      return emit('appRestoredResult', {
        pluginId: photoCall.pluginId,
        methodName: photoCall.methodName,
        success: true,
        data,
      });
    }
    try {
      const data = await (plugin[`${pluginId}.${methodName}`]?.(call) ?? {});
      settle(call, data, undefined, methodName === 'watchPosition');
    } catch (error) {
      settle(call, undefined, error);
    }
  };
  Capacitor.PluginHeaders = Object.entries(plugins).map(([name, methods]) => {
    const own = (Capacitor.Plugins[name] ??= {});
    own.addListener = (event: string, act: unknown) => Capacitor.addListener(name, event, act);
    const listening = [{ name: 'addListener' }, { name: 'removeListener' }];
    const rtypeOf = (it: string) => (it === 'watchPosition' ? 'callback' : 'promise');
    return { name, methods: [...listening, ...methods.map((it) => ({ name: it, rtype: rtypeOf(it) }))] };
  });
  (window as any).tellKeyboard = (event: string, data?: object) => {
    Capacitor.triggerEvent(event, 'window', data);
    emit(event, data);
  };
}

/** Makes the app believe that it runs on an Android phone. */
export async function simulatePhone(page: Page, photo = '') {
  const native = `(${simulateNativeSide})(${JSON.stringify({ plugins: PLUGIN_METHODS, photo })});`;
  // With a listener, file choosers stay open until the test chooses a photo.
  page.on('filechooser', () => undefined);
  await page.addInitScript(`
    if (window === top) {
      window.Capacitor = { Plugins: {} };
      window.androidBridge = {};
      ${BRIDGE_SCRIPT}
      ${native}
    }`);
}

/** Simulates the phone's keyboard, which makes the viewport smaller. */
export async function simulateKeyboard(page: Page, pixels = 300) {
  const { width, height } = page.viewportSize()!;
  const notify = (event: string, data?: object) =>
    page.evaluate(([event, data]) => (window as any).tellKeyboard(event, data), [event, data] as const);
  await page.exposeFunction('showKeyboard', async (opens: boolean) => {
    const data = opens ? { keyboardHeight: pixels } : undefined;
    await notify(opens ? 'keyboardWillShow' : 'keyboardWillHide', data);
    await page.setViewportSize({ width, height: opens ? height - pixels : height });
    await notify(opens ? 'keyboardDidShow' : 'keyboardDidHide', data);
  });
  await page.addInitScript(() => {
    if (window !== top) return;
    let isOpen = false;
    // Polls the focus, because no event fires if the focused field is removed.
    const check = () => {
      const isTyping = !!document.activeElement?.matches(
        'input:not([type=radio], [type=checkbox]), textarea',
      );
      if (isTyping !== isOpen) (window as any).showKeyboard((isOpen = isTyping));
      requestAnimationFrame(check);
    };
    requestAnimationFrame(check);
  });
}
