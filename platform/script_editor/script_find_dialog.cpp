#include "platform/script_editor/script_find_dialog.h"

#include <QApplication>
#include <QCheckBox>
#include <QDialog>
#include <QDialogButtonBox>
#include <QFormLayout>
#include <QLineEdit>
#include <QPushButton>

bool TScriptFindDialog::Ask() {
    QDialog dialog(QApplication::activeWindow());
    dialog.setWindowTitle(Texts.Title);
    auto* const rows = new QFormLayout(&dialog);
    const auto addField = [&](const QString& caption, const QString& text) {
        auto* const field = new QLineEdit(text);
        field->selectAll();
        rows->addRow(caption, field);
        return field;
    };
    const auto addBox = [&](const QString& caption, bool checked) {
        auto* const box = new QCheckBox(caption);
        box->setChecked(checked);
        rows->addRow(QString(), box);
        return box;
    };
    const QLineEdit* const wanted = addField(Texts.Wanted, Wanted);
    const QLineEdit* const replacement = Replaces ? addField(Texts.Replacement, Replacement) : nullptr;
    const QCheckBox* const matchCase = addBox(Texts.MatchCase, MatchCase);
    const QCheckBox* const wholeWord = addBox(Texts.WholeWord, WholeWord);
    const QCheckBox* const backwards = addBox(Texts.Backwards, Backwards);
    const QCheckBox* const onlySelection = Replaces ? addBox(Texts.OnlySelection, OnlySelection) : nullptr;

    auto* const buttons = new QDialogButtonBox;
    buttons->addButton(Texts.Ok, QDialogButtonBox::AcceptRole)->setDefault(true);
    All = false;
    if (Replaces)
        connect(buttons->addButton(Texts.All, QDialogButtonBox::AcceptRole), &QPushButton::clicked, this,
                [this] { All = true; });
    buttons->addButton(Texts.Cancel, QDialogButtonBox::RejectRole);
    connect(buttons, &QDialogButtonBox::accepted, &dialog, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, &dialog, &QDialog::reject);
    rows->addRow(buttons);
    if (dialog.exec() != QDialog::Accepted) return false;

    Wanted = wanted->text();
    MatchCase = matchCase->isChecked();
    WholeWord = wholeWord->isChecked();
    Backwards = backwards->isChecked();
    if (Replaces) {
        Replacement = replacement->text();
        OnlySelection = onlySelection->isChecked();
    }
    return !Wanted.isEmpty();
}

#include "moc_script_find_dialog.cpp"
