import { getPhoneLocale } from './phone/index.web';

export type SheetChoice = { value: string; label: string; detail?: string };

type SheetRequest = {
  title: string;
  message?: string;
  /** A field to fill in. `type` is that of an HTML input. */
  input?: { label: string; type?: string; value?: string; min?: string; max?: string };
  choices: SheetChoice[];
  back?: string;
  /** Closes the sheet without a choice. */
  signal?: AbortSignal;
};

/** The texts of a phone that is set to Chinese. Other texts come from the application, in its own language. */
const chinese: Record<string, string> = {
  Allow: '允许',
  Back: '返回',
  'Carrier login': '本机号码登录',
  Connect: '连接',
  Connected: '已连接',
  'Could not connect': '无法连接',
  'End the call': '挂断',
  Install: '安装',
  'Install this application?': '安装此应用？',
  'Live view': '实时画面',
  'Log in': '登录',
  'Log in another way': '其他登录方式',
  'Log in to the application?': '允许此应用使用微信登录？',
  Password: '密码',
  'Save on this computer': '保存到本机',
  Send: '发送',
  Share: '分享',
  WeChat: '微信',
  'WeChat: Chat': '微信：好友',
  'WeChat: Moments': '微信：朋友圈',
  'Wrong password': '密码错误',
};

/** Returns the text in the phone's language. */
const translate = (text: string) => (getPhoneLocale().startsWith('zh') && chinese[text]) || text;

const style = `
dialog.system { font: 16px system-ui, sans-serif; color: #e8eaed; background: #202124; border: 0; border-radius: 20px 20px 0 0;
  padding: 20px; margin: auto auto 0; width: min(100vw, 480px); max-width: none; max-height: 80vh; box-sizing: border-box; }
dialog.system::backdrop { background: rgba(0, 0, 0, 0.5); }
dialog.system h2 { font-size: 18px; margin: 0 0 8px; }
dialog.system p { margin: 0 0 12px; color: #bdc1c6; overflow-wrap: anywhere; white-space: pre-wrap; }
dialog.system input { font: inherit; width: 100%; box-sizing: border-box; padding: 10px; margin-bottom: 12px;
  border-radius: 8px; border: 1px solid #5f6368; background: #303134; color: inherit; }
dialog.system button { font: inherit; color: inherit; display: flex; justify-content: space-between; width: 100%;
  padding: 14px 8px; border: 0; border-top: 1px solid #3c4043; background: none; text-align: left; cursor: pointer; }
dialog.system small { color: #9aa0a6; margin-left: 12px; }`;

/**
 * Shows in a browser what a real phone would show over the application: its choice of Wi-Fi, its share sheet, the
 * carrier's page. Returns what the user chooses and types, or null if he closes it without a choice, and in tests.
 */
export const systemSheet = (request: SheetRequest): Promise<{ value: string; text: string } | null> => {
  if (typeof document === 'undefined') return Promise.resolve(null);
  const add = <K extends keyof HTMLElementTagNameMap>(parent: HTMLElement, tag: K, text = '') => {
    const element = document.createElement(tag);
    element.textContent = translate(text);
    parent.append(element);
    return element;
  };
  return new Promise((resolve) => {
    const dialog = add(document.body, 'dialog');
    dialog.className = 'system';
    dialog.setAttribute('aria-label', translate(request.title));
    add(dialog, 'style', style);
    add(dialog, 'h2', request.title);
    if (request.message) add(dialog, 'p', request.message);
    const { label = '', ...field } = request.input ?? {};
    const input = request.input && Object.assign(add(dialog, 'input'), { placeholder: translate(label), ...field });
    input?.setAttribute('aria-label', translate(label));
    let chosenValue: string | undefined;
    const choose = (value?: string) => {
      chosenValue = value;
      dialog.close();
    };
    for (const { value, label, detail } of request.choices) {
      const button = add(dialog, 'button', label);
      if (detail) add(button, 'small', detail);
      button.onclick = () => choose(value);
    }
    add(dialog, 'button', request.back ?? 'Back').onclick = () => choose();
    request.signal?.addEventListener('abort', () => choose());
    dialog.onclose = () => {
      dialog.remove();
      resolve(chosenValue === undefined ? null : { value: chosenValue, text: input?.value ?? '' });
    };
    dialog.showModal();
  });
};
