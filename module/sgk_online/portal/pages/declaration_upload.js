// Uploads the month's declaration, and shows the accruals that wait for approval or the portal's warning.

const root = "/EBildirgeV2";
fileIsNotSent();

start({ login: root, input: "isyeri_guvenlik", marker: "/PG", prefix: root }, async isyeri_guvenlik => {
  const login = Object.entries({ username, isyeri_kod, password, isyeri_sifre, isyeri_guvenlik });
  await ask("POST", `${root}/login/kullaniciIlkKontrollerGiris.action?${encoded(login)}`);
  await ask("GET", root + "/anasayfa.action");
  const answer = await upload(root + "/tahakkuk/xmlTahakkukdosyaYukle.action", "-".repeat(27) + Date.now(), "UploadFile");
  if (named(answer, "action:tahakkukonayla"))
    return callIframe(root + "/tahakkuk/tahakkukonayBekleyenTahakkuklar.action", screen.width);

  const warning = answer.getElementById("genelUyariCenterTag");
  if (!warning) throw new Error("SGK portalı dosyayı onaylamadı. Güvenlik anahtarı veya kullanıcı bilgileri hatalı olabilir.");
  showRefusal(warning);
});
