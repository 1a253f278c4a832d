// Searches the employee in the portal, and fills in the form for his first or for another entry.

// The browser may refuse to close the window, so the reason is also shown on the page.
function giveUp(reason) {
  alert(reason);
  fail(reason);
  window.close();
}

start(loginPage, async code => {
  if (!tckno) return giveUp("Personelin TC Kimlik Numarası bulunmamaktadır.");
  await crossDomainPost(code);
  const found = await postForm(action, Object.entries({ uyruk: "TC", tckno, cmb_uyruk: "TC", jobid: "kimlikbul" }));
  if (found.responseText.includes("Kimlik Numarasi geçersiz")) return giveUp("Gecersiz kimlik numarasi");

  const answer = parsed(found);
  const call = (answer.getElementById("button3") ?? answer.getElementById("button2"))?.getAttribute("onclick") ?? "";
  const job = call.includes("tekrarTescil") ? "tekrarTescil" : call.includes("ilkTescil") ? "ilktescil" : "";
  if (!job) return giveUp("SGK dan yanıt alınamadı. Lütfen tekrar deneyiniz");

  const form = await showForm(succeeded(await postForm(action, [["jobid", job]])).responseText);
  if (named(form, "tx_TekIsGirTarGG")) fillForm();
});
