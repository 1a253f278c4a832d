// Looks the employee up, and fills in the portal's form for his first or his repeated entry.

// A browser need not let a page close its window, so the reason also stays on it.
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
