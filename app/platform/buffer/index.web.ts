// Without it the first page loads faster, and no library asks for it in a browser.
export {};
