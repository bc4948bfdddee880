/**
 * Scrolls the list in the middle of the page fast. Returns how long its slower frames take, and the share of blank
 * ones, in which fewer than `rows` of three spots show a row. A spot between two cards shows none.
 */
export const scroll = (page, rows) =>
  page.evaluate(async (wanted) => {
    let list = document.elementFromPoint(innerWidth / 2, innerHeight / 2);
    while (list && !(list.scrollHeight > list.clientHeight + 100 && getComputedStyle(list).overflowY !== 'visible')) {
      list = list.parentElement;
    }
    const { left, top, width, height } = list.getBoundingClientRect();
    const times = [];
    let blank = 0;
    let last = performance.now();
    for (let frame = 0; frame < 120; frame++) {
      list.scrollTop += 120;
      await new Promise(requestAnimationFrame);
      const now = performance.now();
      times.push(now - last);
      last = now;
      const spots = [0.25, 0.5, 0.75].map((part) => document.elementFromPoint(left + width / 2, top + height * part));
      if (spots.filter((spot) => spot?.closest('[role="button"]')).length < wanted) blank++;
    }
    return { blank: blank / times.length, slow: times.sort((a, b) => a - b)[Math.floor(times.length * 0.9)] };
  }, rows);
