/** A page that plays one film. It posts "failed" if it can't. */
export const filmPage = (film: string, width: number, height: number) =>
  `<meta name="viewport" content="width=device-width, initial-scale=1"><body style="margin:0;background:#000">
<video src="${encodeURI(film)}" controls autoplay playsinline webkit-playsinline onerror="ReactNativeWebView.postMessage('failed')"
 style="display:block;margin:auto;width:${width * 0.97}px;height:${height * 0.86}px"></video></body>`;
