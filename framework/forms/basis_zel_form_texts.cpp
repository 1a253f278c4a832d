// The texts of a form. The Tag of each component is the number of its text.

#include "framework/forms/basis_zel_form.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/command_switches.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/zel_profiler.h"
#include "platform/components/type_info.h"
#include "platform/controls/standard.h"
#include "platform/data_controls/db_radio_group.h"

namespace {

// The texts that belong to a component's number. The next number is the hint, and the items of a list follow.
class Texts {
public:
    Texts(int module, qint64 tag) : module_(module), number_(int(tag)) {}

    // Negative numbers are texts that all modules share. They are counted downwards.
    QString At(int offset) const {
        return number_ < 0 ? GetIdText(number_ - offset) : GetTextById(number_ + offset, module_);
    }
    QString PlainAt(int offset) const { return At(offset).remove(u'&'); }
    void FillItems(TStrings& items, int offset, int step) const {
        for (int i = 0; i < items.Count(); ++i) items.Set(i, At(offset + step * i));
    }

private:
    int module_;
    int number_;
};

void Translate(TComponent& component, const Texts& texts) {
    auto* const tool = dynamic_cast<TSpeedButton*>(&component);
    const bool isInBar = dynamic_cast<TToolButton*>(&component);
    const bool hintsOnly = tool && tool->ShowHint;
    if (hintsOnly) tool->Hint = texts.PlainAt(0);
    if ((isInBar || !hintsOnly) && IsPublished(&component, u"Caption"))
        SetPropertyValue(&component, u"Caption", texts.At(0));
    if (isInBar || hintsOnly) return;
    if (IsPublished(&component, u"Hint")) SetPropertyValue(&component, u"Hint", texts.PlainAt(1));
    if (auto* list = dynamic_cast<TCustomListBox*>(&component)) texts.FillItems(*list->Items(), 0, 1);
    if (auto* combo = dynamic_cast<TCustomComboBox*>(&component)) texts.FillItems(*combo->Items(), 2, 1);
    if (auto* group = dynamic_cast<TDBRadioGroup*>(&component)) texts.FillItems(*group->Items(), 2, 2);
}

void TranslateAll(const TComponent& owner, int module) {
    for (int i = 0; i < owner.ComponentCount(); ++i) {
        TComponent& component = *owner.Component(i);
        // A TRehberBtn reads the text of its hint itself. The buttons of a TZelvarFormNavigator have the numbers of
        // their commands in Tag.
        if (component.InheritsFrom(u"TRehberBtn") || component.InheritsFrom(u"TZelvarFormNavigator")) continue;
        try {
            if (component.Tag != 0 && component.Tag != TBasisZelForm::UntouchedTag)
                Translate(component, {module, component.Tag});
        } catch (const Exception&) {
            // the component keeps the texts of its form resource
        }
        if (!dynamic_cast<TCustomRadioGroup*>(&component)) TranslateAll(component, module);
    }
}

}  // namespace

void TBasisZelForm::DilDegistir() {
    const ProfiledSection section(u"TBasisZelForm.DilDegistir");
    if (!ThreadSession || HasCommandSwitch(u"NOTAPPLYRTTI"_s)) return;
    if (Tag != 0) {
        const Texts texts(ZelvarModul(), Tag);
        SetCaption(texts.PlainAt(0));
        Hint = texts.PlainAt(1);
    }
    TranslateAll(*this, ZelvarModul());
}
