/** The page's messages: it waits for a document, shows one, or can't show it. */
type PdfMessage = { state: 'ready' | 'shown' | 'failed'; reason?: string };

/**
 * Returns the web page that shows a PDF document; its function `openPdf(base64)` opens one. The document's pages are
 * drawn when they come near, and removed when they are far: large documents fill a phone's memory.
 */
export const pdfPage = (library: string) => `<!doctype html>
<html>
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1, maximum-scale=5">
<style>
html, body { margin: 0; background: #F3F5F9 }
main { display: grid; gap: 12px; padding: 12px }
section { overflow: hidden; border-radius: 6px; background: #fff; box-shadow: 0 1px 6px rgba(15, 23, 40, 0.12) }
canvas { display: block; width: 100% }
</style>
${library}
</head>
<body>
<main></main>
<script type="module">
const tell = (message) => window.ReactNativeWebView.postMessage(JSON.stringify(message));
// Draws the page that belongs to a section.
const draw = async (file, section) => {
  const page = await file.getPage(section.number);
  const fullSize = page.getViewport({ scale: 1 });
  section.style.aspectRatio = fullSize.width + '/' + fullSize.height;
  // Sharp also when it is made larger with two fingers.
  const scale = section.clientWidth * Math.min(3, Math.max(2, devicePixelRatio)) / fullSize.width;
  const viewport = page.getViewport({ scale });
  const canvas = Object.assign(document.createElement('canvas'), { width: viewport.width, height: viewport.height });
  await page.render({ canvas, viewport }).promise;
  const { items } = await page.getTextContent();
  canvas.setAttribute('role', 'img');
  canvas.setAttribute('aria-label', items.map(({ str }) => str).join(' ').trim());
  if (section.isNear) section.replaceChildren(canvas);
};
// Makes an empty section for each page, and draws those that are near.
const open = async (base64) => {
  const data = Uint8Array.from(atob(base64), (character) => character.charCodeAt(0));
  const file = await pdfjsLib.getDocument({ data, isEvalSupported: false }).promise;
  const firstPage = (await file.getPage(1)).getViewport({ scale: 1 });
  const sections = Array.from({ length: file.numPages }, (_, index) => {
    const section = Object.assign(document.createElement('section'), { number: index + 1 });
    section.style.aspectRatio = firstPage.width + '/' + firstPage.height;
    return section;
  });
  document.querySelector('main').replaceChildren(...sections);
  const observer = new IntersectionObserver((changes) => {
    for (const { target, isIntersecting } of changes) {
      if (target.isNear === isIntersecting) continue;
      target.isNear = isIntersecting;
      if (isIntersecting) draw(file, target).catch((error) => console.warn(error));
      else target.replaceChildren();
    }
  }, { rootMargin: '150%' });
  sections[0].isNear = true;
  await draw(file, sections[0]);
  for (const section of sections) observer.observe(section);
};
window.openPdf = (base64) => open(base64).then(
  () => tell({ state: 'shown' }),
  (error) => tell({ state: 'failed', reason: String(error) }),
);
tell({ state: 'ready' });
</script>
</body>
</html>`;

/**
 * Counterpart of the page's `tell`, which sends each message as JSON text. `handleMessage` in
 * `PdfView` passes every text it gets through here and ignores it when the result is undefined.
 * The compiler can't compare the script inside the template string with `PdfMessage`, so a state
 * that is renamed or added there has to be changed in the type and in `PdfView` as well.
 */
export const readPdfMessage = (text: string): PdfMessage | undefined => {
  try {
    // Throws on text that isn't JSON, which is why it stands inside the `try`. The result has the
    // type `any`, so the return type below rests on the check of `state`, not on the compiler.
    const message = JSON.parse(text);
    // The `?.` is needed because the text `null` is valid JSON and parses to null.
    // `{"state":"failed","reason":"x"}` is returned whole, so `reason` reaches the log, while `5`,
    // `{}` and `{"state":1}` have no string as `state` and give undefined.
    return typeof message?.state === 'string' ? message : undefined;
  } catch {
    // Text that isn't JSON, such as `hello`, counts as no message. Without this, the error would
    // leave `handleMessage` while the view delivers the text.
    return undefined;
  }
};
