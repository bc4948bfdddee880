/** Babel leaves `import()` to Node, which does not know our modules: in tests it becomes a late `require`. */
module.exports = ({ template }) => {
  const later = template.expression('Promise.resolve().then(() => require(SOURCE))');
  return {
    visitor: {
      Import({ parentPath: call }) {
        call.replaceWith(later({ SOURCE: call.node.arguments[0] }));
      },
    },
  };
};
