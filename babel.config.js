module.exports = (api) => {
  api.cache(true);
  return { presets: ["babel-preset-expo"], env: { test: { plugins: [importAsRequire] } } };
};

/** Jest loads no module on demand: `import("x")` becomes a promise of `require("x")`. */
function importAsRequire({ template }) {
  const promiseOf = template.expression("Promise.resolve().then(() => require(SOURCE))");
  return {
    visitor: {
      CallExpression(path) {
        if (path.node.callee.type === "Import") path.replaceWith(promiseOf({ SOURCE: path.node.arguments[0] }));
      },
    },
  };
}
