// Functions that the forms for entries and exits share. They log in, and show the portal's form in a frame of the page.

const root = "/SigortaliTescil";
const action = root + "/amp/sigortaliTescilAction";
const loginPage = { login: root + "/amp/loginldap", input: "isyeri_guvenlik", marker: "/PG", prefix: root };

const element = (tag, properties, ...children) => {
  const made = Object.assign(document.createElement(tag), properties);
  made.append(...children);
  return made;
};
const frame = element("iframe", { id: "contentFrame", width: 900, height: 800 });
content.append(frame);
document.head.append(element("link", { rel: "stylesheet", href: root + "/theme/Master.css" }));

// Logs in by submitting a form, so that the browser sends the values in the portal's code page.
async function crossDomainPost(isyeri_guvenlik) {
  const target = element("iframe", { id: "loginFrame", name: "123", hidden: true });
  const inputs = Object.entries({ j_username, isyeri_kod, j_password, isyeri_sifre, isyeri_guvenlik }).map(
    ([name, value]) => element("input", { type: "hidden", name, value }),
  );
  const form = element("form", { target: "123", method: "POST", action: loginPage.login }, ...inputs);
  document.body.append(target, form);
  await new Promise(resolve => {
    target.onload = resolve;
    form.submit();
  });
  target.remove();
  form.remove();
}

// Shows the portal's answer to the clerk, whatever it says. Returns when the answer has loaded.
async function showForm(html) {
  const page = frame.contentDocument;
  page.open();
  await new Promise(resolve => {
    frame.onload = resolve;
    page.write(html);
    page.close();
  });
  // The portal's form is now part of this page, so its addresses are shortened to begin with `root`.
  for (const [selector, attribute] of [["a", "href"], ["img", "src"], ["link", "href"]]) {
    for (const each of page.querySelectorAll(`${selector}[${attribute}*="${root}"]`)) {
      const address = each.getAttribute(attribute);
      if (!address.includes("javascript")) each.setAttribute(attribute, address.slice(address.indexOf(root)));
    }
  }
  content.hidden = false;
  return page;
}

function put(field, value) {
  const page = frame.contentDocument;
  const target = field.startsWith("#") ? page.getElementById(field.slice(1)) : named(page, field) ?? page.getElementById(field);
  if (target) target.value = value;
}

function fillForm() {
  for (const [field, value] of fields) put(field, value);
}
