const signs: Record<string, string> = { nbsp: ' ', lt: '<', gt: '>', quot: '"', '#39': "'", amp: '&' };

type Paragraph = { text: string; isHeading: boolean };

/** Splits a text with HTML tags into headings and paragraphs. */
export const paragraphsOf = (content: string): Paragraph[] =>
  content
    .replace(/<(style|script)\b[\s\S]*?<\/\1>/gi, '')
    .replace(/<h\d[^>]*>/gi, '\n# ')
    .replace(/<(?:br|\/p|\/h\d|\/li|\/div|\/tr)\b[^>]*>/gi, '\n')
    .replace(/<[^>]*>/g, '')
    .replace(/&(nbsp|lt|gt|quot|#39|amp);/g, (_, name) => signs[name] ?? '')
    .split('\n')
    .map((line) => line.trim())
    .filter((line) => line && line !== '#')
    .map((line) => ({ text: line.replace(/^# /, ''), isHeading: line.startsWith('# ') }));
