// Functions that all pages share. A page calls the portal by paths of its own site, which the relay passes on.

const one = selector => document.querySelector(selector);
const content = one(".content");

// The relay ends when a page stops sending these signs of life.
setInterval(() => fetch("alive"), 5000);
addEventListener("pagehide", () => navigator.sendBeacon("gone"));

let dots;
function showLoading() {
  let step = 1;
  one("#securityDiv").hidden = true;
  one(".loading-div").hidden = false;
  clearInterval(dots);
  dots = setInterval(() => (one("#wait").textContent = ".".repeat(10 - Math.abs(10 - (++step % 20)))), 100);
}

function stopLoading() {
  clearInterval(dots);
  one(".loading-div").hidden = true;
}

// Text that tells the clerk what follows if the portal fails from now on.
let consequence = "";

function fail(reason) {
  stopLoading();
  one("#failure").textContent = reason + "\n" + consequence;
}

// Returns the finished request, whatever its status. Unlike fetch, it reads an answer in the portal's code page.
function ask(method, address, body = null, contentType = null) {
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open(method, address);
    if (contentType) request.setRequestHeader("Content-Type", contentType);
    request.onload = () => resolve(request);
    request.onerror = () => reject(new Error("Bordro programıyla bağlantı kesildi."));
    request.send(body);
  });
}

function succeeded(answer) {
  if (answer.status === 200) return answer;
  const isOfRelay = (answer.getResponseHeader("Content-Type") ?? "").startsWith("text/plain");
  throw new Error(`SGK portalı yanıt vermedi (HTTP ${answer.status}). ${isOfRelay ? answer.responseText : ""}`);
}

const parsed = answer => new DOMParser().parseFromString(answer.responseText, "text/html");
const named = (page, name) => page.getElementsByName(name)[0];
const encoded = pairs => pairs.map(([name, value]) => name + "=" + encodeURIComponent(value)).join("&");
const postForm = (address, pairs) => ask("POST", address, encoded(pairs), "application/x-www-form-urlencoded");

// Shows the portal's security image. Then calls `work` with the code that the clerk types and the portal's login page.
async function start({ login, input, marker, prefix }, work) {
  showLoading();
  try {
    const page = parsed(succeeded(await ask("GET", login)));
    const source = named(page, input)?.closest("table")?.querySelector("img")?.getAttribute("src");
    if (!source) throw new Error("SGK portalının giriş sayfası tanınmadı.");
    one("#security").append(Object.assign(new Image(), { src: prefix + source.slice(Math.max(source.indexOf(marker), 0)) }));
    stopLoading();
    one("#securityDiv").hidden = false;
    one("#securityInput").focus();
    const code = await typedCode();
    showLoading();
    await work(code, page);
    stopLoading();
  } catch (error) {
    fail(error.message);
  }
}

function typedCode() {
  return new Promise(resolve => {
    // Must not return false, or the typed letter wouldn't appear.
    one("#securityInput").onkeydown = event => {
      if (event.key === "Enter") one("#loginButton").click();
    };
    one("#loginButton").onclick = () => {
      const code = one("#securityInput").value;
      if (!code) {
        alert("Güvenlik anahtarı girilmelidir");
        return location.reload();
      }
      one("#loginButton").disabled = true;
      resolve(code);
    };
  });
}

// --- Uploads ---

function fileIsNotSent() {
  consequence = `Dosya gönderilmedi. Portala elle yükleyebilirsiniz: ${filePath}`;
}

// Sends the file. `otherParts` are pairs of name and value that the portal expects beside it.
async function upload(address, boundary, fileField, otherParts = []) {
  const head = name => `--${boundary}\r\nContent-Disposition: form-data; name="${name}"`;
  const body =
    otherParts.map(([name, value]) => `${head(name)}\r\n\r\n${value}\r\n`).join("") +
    `${head(fileField)}; filename="dosya.xml"\r\nContent-Type: text/xml\r\n\r\n${xmlStr}\r\n\r\n--${boundary}--`;
  consequence = `Dosya portala ulaşmış olabilir. Yeniden göndermeden önce portalda denetleyiniz: ${filePath}`;
  const answer = await ask("POST", address, body, "multipart/form-data; boundary=" + boundary);
  if (answer.status === 503) fileIsNotSent();
  return parsed(succeeded(answer));
}

function callIframe(address, width) {
  const frame = Object.assign(document.createElement("iframe"), { id: "myId", src: address, width, height: screen.height });
  one("#frameDiv").replaceChildren(frame);
  one("#frameDiv").hidden = false;
}

function showRefusal(...reasons) {
  content.replaceChildren(...reasons, Object.assign(document.createElement("p"), { textContent: "Dosya: " + filePath }));
  content.hidden = false;
}
