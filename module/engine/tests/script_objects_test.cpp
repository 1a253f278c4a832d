/*
 * Lets script formulas read a payroll month through three objects that are registered with the
 * script control. The objects are given pointers to the record and the inputs, which therefore
 * must outlive the script.
 */
#include "module/engine/calculation/script_objects.h"

#include <gtest/gtest.h>

#include "platform/script/script_control.h"
#include "tests/support/printers.h"

// The formulas that companies have stored read the payroll month by these names.
TEST(ScriptObjects, FormulasCanReadThePayrollMonth) {
    puantaj_record Pj;
    Brut2NetInputs inputs;
    inputs.lines.resize(2);
    TScriptControl script;
    script.AddObject(u"PuantajBilgileri"_s, std::make_shared<TPuantajBilgileriCOM>(&Pj, u"1001"_s), true);
    script.AddObject(u"KYKMGenelBilgi"_s, std::make_shared<TKYKMGenelBilgiCOM>(&inputs.mas), true);
    script.AddObject(u"KYKMDetayBilgileri"_s, std::make_shared<TKYKMDetayBilgileriCOM>(&inputs.lines), true);

    // These values are set after the objects were registered, yet the formulas must see them, so
    // the objects have to read through their pointers at each access.
    Pj.ssk_norm_gun = 22;
    inputs.mas.ucret_nevi = 'S';
    inputs.mas.giristar = EncodeDate(2020, 5, 17);
    inputs.mas.ssk = true;
    inputs.lines[0].tutar = 100;
    inputs.lines[1].tutar = 50.5;
    inputs.lines[1].Sbrut = true;
    // Detay counts from 0. DetaySayisi and Detay work without an object name. The loop gives 100 +
    // 50.5 = 150.5, checked below as 301 when doubled.
    script.ExecuteStatement(u"total = 0\r\nFor i = 0 To DetaySayisi - 1\r\ntotal = total + Detay(i).Tutar\r\nNext"_s);
    const std::pair<QString, QString> cases[] = {
        {u"PuantajBilgileri.SSKNormalGun * 10"_s, u"220"_s},
        {u"SicilNo & UcretNevi"_s, u"1001S"_s},
        {u"Year(GirisTar)"_s, u"2020"_s},
        {u"CInt(KYKMGenelBilgi.SSKTabi)"_s, u"-1"_s},
        {u"total * 2"_s, u"301"_s},
        {u"Detay(1).OzelSigortaBrutu And Not Detay(1).OzelSigortaSSKMuaf"_s, u"True"_s},
    };
    for (const auto& [expression, value] : cases)
        EXPECT_EQ(script.Eval(u"CStr("_s + expression + u')').ToText(), value) << expression.toStdString();
    // With two lines the last index is 1, so 2 must raise an error. Formulas may also not write to
    // the month.
    EXPECT_ANY_THROW(script.Eval(u"Detay(2).Tutar"_s));
    EXPECT_ANY_THROW(script.ExecuteStatement(u"PuantajBilgileri.SSKNormalGun = 1"_s));
}
