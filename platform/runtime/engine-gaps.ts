// The phone's engine has every newer method of arrays but this one.
function toSorted<Item>(this: Item[], compare?: (one: Item, other: Item) => number) {
  // oxlint-disable-next-line unicorn/no-array-sort
  return [...this].sort(compare);
}

if (typeof Array.prototype.toSorted !== "function") {
  // oxlint-disable-next-line no-extend-native
  Object.defineProperty(Array.prototype, "toSorted", {
    value: toSorted,
    configurable: true,
    writable: true,
  });
}
