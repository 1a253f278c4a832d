// Fills in the portal's form for an exit. Its pick-lists would open windows of the portal, so this page has its own.

// Returns the function that opens the list for a field of the form.
function pickList({ id, title, width, listClass = "" }, items, ...introduction) {
  let field;
  const link = ([code, ...label]) => {
    const onclick = event => {
      event.preventDefault();
      dialog.close();
      put(field, code);
    };
    return element("li", {}, element("a", { href: "#", onclick }, ...label));
  };
  const closer = element("button", { onclick: () => dialog.close() }, "Kapat");
  const list = element("ul", { className: listClass }, ...items.map(link));
  const dialog = element("dialog", { id }, element("h3", {}, title), ...introduction, list, closer);
  dialog.style.width = width + "px";
  document.body.append(dialog);
  return name => {
    field = name;
    dialog.show();
  };
}

const pickMissingDayReason = pickList(
  { id: "eksikDialog", title: "EKSİK GÜN NEDENİ", width: 500 },
  missingDayReasons,
  element(
    "p",
    { className: "note" },
    element(
      "b",
      {},
      "Bilgi:Eksik gün nedeni sadece belirtilen tarih aralığındaki gün sayısı ile yazılan ",
      "gün sayısı arasında eksik varsa kullanılır.Eksik gün olmadığı halde eksik gün nedeni ",
      "seçerseniz program gün sayısını kontrol ediniz uyarısı verir.",
    ),
  ),
  element("b", {}, " EKSİK GÜN NEDENLERİ"),
);
const pickDocumentKind = pickList(
  { id: "belgeDialog", title: "BELGE TÜRLERİ", width: 700, listClass: "btur" },
  documentKinds.map(([code, text]) => [code, element("b", {}, code + " NOLU BELGE"), ": " + text]),
  element("b", {}, "BELGE TÜRÜ SEÇİNİZ"),
);
const pickExitReason = pickList({ id: "nedenDialog", title: "İşten Ayrılış Nedenleri", width: 700 }, exitReasons);

// The portal's calls that open a pick-list, and the functions that replace them.
const openers = {
  "javascript: nedenSec()": ["nedensecn", () => pickExitReason("txtnedenKodu")],
  "javascript: eksiknedensec()": ["eksiknedensecn", () => pickMissingDayReason("eksikgunnedeni")],
  "javascript: eksiknedensec2()": ["eksiknedensec2n", () => pickMissingDayReason("eksikgunnedeni2")],
  "javascript: belgeturuSec1()": ["belgeturuSec1n", () => pickDocumentKind("belgetur1")],
  "javascript:  belgeturuSec2()": ["belgeturuSec2n", () => pickDocumentKind("belgetur2")],
};

start(loginPage, async code => {
  await crossDomainPost(code);
  const question = { tckno, jobid: "cikistcbul", tx_TekIsCikTarGG: exitDay, tx_TekIsCikTarAA: exitMonth, tx_TekIsCikTarYY: exitYear };
  let html = succeeded(await ask("POST", `${action}?${encoded(Object.entries(question))}`)).responseText;
  for (const [call, [name, open]] of Object.entries(openers)) {
    window[name] = open;
    html = html.replace(call, `javascript: parent.${name}()`);
  }
  const form = await showForm(html);
  // The form has this button only if the portal has found the employee.
  if (form.getElementById("ileri") ?? named(form, "ileri")) fillForm();
});
