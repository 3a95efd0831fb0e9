// Writes into the page what a perfect reader of its picture would find: every visible word with its
// rectangle, and every control with its kind. Nothing of it is visible.
"use strict";

const CONTROLS = {
  checkbox: "input[type=checkbox]:not([role=switch])",
  radiobutton: "input[type=radio]",
  toggle: "[role=switch]",
  textarea: "textarea",
  button: "button, input[type=submit], input[type=button], [role=button]",
  input: "input:not([type=checkbox]):not([type=radio]):not([type=submit]):not([type=button]), select",
  icon: "svg, .icon",
};

function rectangle(rect) {
  return [Math.floor(rect.left), Math.floor(rect.top), Math.ceil(rect.right), Math.ceil(rect.bottom)];
}

// What lies below a dialog or behind its half-transparent cover is no text that has to be read.
function visible(element, rect) {
  if (rect.width < 1 || rect.height < 1) return false;
  const top = document.elementFromPoint((rect.left + rect.right) / 2, (rect.top + rect.bottom) / 2);
  return !top || element.contains(top) || top.contains(element);
}

function words(text) {
  return text.matchAll(/[\p{L}\p{N}]+|[^\s]/gu);
}

const truth = { words: [], controls: [] };

const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
while (texts.nextNode()) {
  const node = texts.currentNode;
  if (["SCRIPT", "STYLE", "TEXTAREA", "OPTION"].includes(node.parentElement.tagName)) continue;
  for (const word of words(node.data)) {
    const range = document.createRange();
    range.setStart(node, word.index);
    range.setEnd(node, word.index + word[0].length);
    const rect = range.getBoundingClientRect();
    const shown = getComputedStyle(node.parentElement).textTransform === "uppercase" ? word[0].toUpperCase() : word[0];
    if (visible(node.parentElement, rect)) truth.words.push({ text: shown, box: rectangle(rect) });
  }
}

for (const [label, selector] of Object.entries(CONTROLS)) {
  for (const control of document.querySelectorAll(selector)) {
    const rect = control.getBoundingClientRect();
    if (!visible(control, rect)) continue;
    const entry = { label, box: rectangle(rect) };
    if (label === "checkbox") entry.checked = control.checked;
    if (control.dataset.icon) entry.category = control.dataset.icon;
    truth.controls.push(entry);
    // The arrow of a list that drops down.
    if (control.tagName === "SELECT")
      truth.controls.push({ label: "icon", box: rectangle(new DOMRect(rect.right - 24, rect.top, 24, rect.height)) });
    // The browser tells no positions of texts inside fields: their words lie somewhere in the field.
    const field = ["input", "textarea"].includes(label) || control.tagName === "INPUT";
    const inside = control.tagName === "SELECT" ? control.selectedOptions[0].text : control.value || control.placeholder;
    if (field && inside && !["checkbox", "radio", "password"].includes(control.type))
      for (const word of words(inside)) truth.words.push({ text: word[0], inside: rectangle(rect) });
  }
}

const note = document.createElement("script");
note.type = "application/json";
note.id = "truth";
note.textContent = JSON.stringify(truth);
document.body.append(note);
