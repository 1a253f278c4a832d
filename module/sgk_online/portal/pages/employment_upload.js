// Uploads a file of entries or of exits, and shows the portal's list of them or its errors.

const root = "/SgkTescil4a";
const { page, form } = {
  entry: { page: root + "/pages/tescil/iseGiris", form: "uploadForm" },
  exit: { page: root + "/pages/tescil/istenCikis", form: "j_id1705981050_1_7e24e3df" },
}[kind];
const field = "loginForm:j_id2030916047_790d";
const viewStateOf = answer => ["javax.faces.ViewState", named(answer, "javax.faces.ViewState")?.value ?? ""];
fileIsNotSent();

start({ login: root + "/login.jsf", input: field + "50de", marker: root, prefix: "" }, async (code, loginPage) => {
  succeeded(
    await postForm(root + "/login.jsf", [
      [field + "5153", j_username],
      [field + "5166", isyeri_kod],
      [field + "5112", j_password],
      [field + "5138", isyeri_sifre],
      [field + "50de", code],
      viewStateOf(loginPage),
      ["loginForm:girisBtn", "Giriş"],
      [field + "509d_activeIndex", "0"],
      ["loginForm_SUBMIT", "1"],
    ]),
  );
  const uploadPage = parsed(succeeded(await ask("GET", page + "Upload.jsf")));
  // After a failed login the portal sends the login page again. It has no upload errors, so it would look like success.
  if (named(uploadPage, field + "50de")) throw new Error("Güvenlik anahtarı veya kullanıcı bilgileri hatalı.");
  const answer = await upload(page + "Upload.jsf", "----WebKitFormBoundary" + Date.now(), form + ":fileup", [
    [form + "_SUBMIT", "1"],
    viewStateOf(uploadPage),
  ]);
  const errors = answer.querySelectorAll("li.jsfmessageError");
  errors.length > 0 ? showRefusal(...errors) : callIframe(page + "Listele.jsf", "1060px");
});
