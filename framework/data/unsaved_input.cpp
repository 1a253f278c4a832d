/*
 * Tells from a query's state whether its record holds input that would be lost, and asks the user
 * before it is discarded.
 */
#include "framework/data/unsaved_input.h"

#include "framework/data/xquery.h"
#include "framework/foundation/messages.h"
#include "platform/controls/application.h"

bool HasUnsavedInput(TXQuery& query) {
    if (!query.Active()) return false;
    try {
        // Text still being typed must reach the fields first, or the checks below would miss it.
        query.UpdateRecord();
    } catch (const Exception&) {
        return true;  // a text that the field refuses is unsaved input, too
    }
    if (query.State() == TDataSetState::Insert) return query.Modified();
    return query.State() == TDataSetState::Edit && query.AnyFieldEdited();
}

bool ConfirmDiscardingInput() {
    return ShowMessageBox(u"Kaydetmediğiniz değişiklikler silinecek. Devam edilsin mi?"_s, QuestionMessage) == mrYes;
}
