import { iconOf } from './ClientPicture';

test.each([
  ["Emma's phone", 'cellphone'],
  ['LGwebOSTV', 'television'],
  ['DESKTOP-4F2K', 'desktop-tower-monitor'],
  ['前台电脑', 'desktop-tower-monitor'],
  ['Máy tính bảng của Lan', 'tablet'],
  ['3c22.fb81.09de', undefined],
])('%s is shown as %s', (name, icon) => expect(iconOf(name)).toBe(icon));
