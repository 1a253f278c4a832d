#include "framework/forms/belge_kilitleme_ayarlari.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"
#include "framework/grids/zelvar_cx_grid.h"
#include "platform/controls/standard.h"
#include "framework/forms/belge_kilitleme_ayarlari.form.inc"

TFrmBelgeKilitlemeAyarlari::TFrmBelgeKilitlemeAyarlari(TBasisZelForm& owner, int module, int program)
    : TZelForm(&owner, module, program), engine_(JoinLinkData(owner.GetLogKeyData()), module, program) {
    engine_.OnLockUnlockData = [&owner](bool locked) { owner.ChangeCaptionForLock(locked); };
}

void TFrmBelgeKilitlemeAyarlari::DoAfterCreate() {
    using enum TZelvarCxColumnOptions::TZelvar_GridColumType;
    rgKilitDurumu->SetCaption(GetTextById(-6416));
    rgKilitlenecekIslemler->SetCaption(GetTextById(-7274));
    for (const int text : {-6417, -6418, -6419, -7273}) rgKilitDurumu->Items()->Add(GetTextById(text));
    for (const int text : {-6434, -7101, -1636}) rgKilitlenecekIslemler->Items()->Add(GetTextById(text));

    TZelvarCxGrid& grid = *cxgrdBelgeKilitlemeAyarlari;
    const auto add = [&](int text, const QString& property, auto type) {
        return grid.AddColumn(GetTextById(text), {.DataPropName = property, .GridColumnType = type});
    };
    add(-6140, u"SECIM"_s, CtypeBoolean);
    add(-531, u"KULLANICI_NO"_s, CtypeInt);
    add(-1318, u"KULLANICI_ISIM"_s, CtypeString);
    add(-1538, u"ISIM_SOYAD"_s, CtypeString);
    add(-244, u"GRUPKODU"_s, CtypeString);
    add(-1536, u"GRUP_ISIM"_s, CtypeString);
    add(-6413, u"YetkiVerenKullanici"_s, CtypeString);
    add(-6414, u"YetkiTarihi"_s, CtypeDate)->OnGetDisplayText = [this](TcxGridColumn*, int record, QString& text) {
        constexpr TDateTime lastEmptyDay = 2;
        if (engine_.KullaniciListesi.at(size_t(record))->YetkiTarihi <= lastEmptyDay) text.clear();
    };
    grid.View()->OnEditing = [this](TObject*, int record, TcxGridColumn*, bool& allow) {
        allow = engine_.KullaniciListesi.at(size_t(record))->KULLANICI_NO != Session().Zelvar_User();
    };
    grid.View()->OnGetContentStyle = [&grid](TObject*, int, TcxGridColumn*, TcxStyle& style) {
        if (!grid.Enabled()) style = {.Color = clSilver, .TextColor = clGrayText};
    };
    grid.ListView().BindToList(engine_.KullaniciListesi);
    grid.ApplyBestFit();
    grid.View()->SetColumnAutoWidth(true);
}

void TFrmBelgeKilitlemeAyarlari::FormShow(TObject*) {
    rgKilitDurumu->SetItemIndex(engine_.KilitDurumu);
    rgKilitlenecekIslemler->SetItemIndex(engine_.KilitlenecekIslem);
}

void TFrmBelgeKilitlemeAyarlari::rgKilitDurumuClick(TObject*) {
    engine_.KilitDurumu = TBelgeKilitDurumu(rgKilitDurumu->ItemIndex());
    cxgrdBelgeKilitlemeAyarlari->SetEnabled(engine_.KilitDurumu == bkdSeciliKullanicilaraAcik);
}

void TFrmBelgeKilitlemeAyarlari::rgKilitlenecekIslemlerClick(TObject*) {
    engine_.KilitlenecekIslem = TBelgeKilitlenecekIslem(rgKilitlenecekIslemler->ItemIndex());
}

void TFrmBelgeKilitlemeAyarlari::btnTamamClick(TObject*) {
    if (engine_.Edited()) engine_.LockOrUnLockData();
}

#include "moc_belge_kilitleme_ayarlari.cpp"
