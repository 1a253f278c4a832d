#include "platform/script_editor/zscex.h"

#include <QContextMenuEvent>
#include <QInputDialog>
#include <QMenu>
#include <QRegularExpression>
#include <QTextBlock>

#include "platform/components/guarded.h"
#include "platform/controls/application.h"
#include "platform/script_editor/script_page.h"

namespace {

const ClassRegistration<TZSCEX> registration;

struct Template {
    const char16_t* name;
    const char16_t* text;
};
constexpr Template templates[] = {
    {u"If", u"If | Then\n\t\nElse\n\t\nEnd If"},
    {u"Select Case", u"Select Case |\n\tCase \n\t\t\n\tCase Else\n\t\t\nEnd Select"},
    {u"For", u"For i = 1 To |\n\t\nNext"},
    {u"Do While", u"Do While |\n\t\nLoop"},
    {u"Function", u"Function |()\n\t\nEnd Function"},
};

// When case is ignored, the letter i must match İ in "İŞÇİ" and I in "IF".
QString PatternOfLetter(QChar letter) {
    switch (letter.unicode()) {
        case u'i': return u"(?-i:[iİI])"_s;
        case u'ı': return u"(?-i:[ıI])"_s;
        case u'I': return u"(?-i:[Iıi])"_s;
        case u'İ': return u"(?-i:[İi])"_s;
        default: return letter.isSurrogate() ? QString(letter) : QRegularExpression::escape(QString(letter));
    }
}

// A whole word is a whole name: "gun" is not found in "gun_sayisi".
QRegularExpression PatternOf(const TScriptFindDialog& search) {
    QString pattern;
    for (const QChar letter : search.Wanted) pattern += PatternOfLetter(letter);
    if (search.MatchCase) pattern = QRegularExpression::escape(search.Wanted);
    if (search.WholeWord) pattern = uR"((?<!\w)%1(?!\w))"_s.arg(pattern);
    QRegularExpression::PatternOptions options = QRegularExpression::UseUnicodePropertiesOption;
    options.setFlag(QRegularExpression::CaseInsensitiveOption, !search.MatchCase);
    return QRegularExpression(pattern, options);
}

}  // namespace

enum TZSCEX::TextIndex : int {
    UndoText = 9,
    RedoText,
    CutText,
    CopyText,
    PasteText,
    DeleteText,
    SelectAllText,
    GoToLineText,
    LineNumberText = 18,
    FindText,
    FindNextText = 21,
    FindPreviousText,
    ReplaceText,
    ReplaceAllText,
    WantedText = 30,
    ReplacementText,
    MatchCaseText,
    WholeWordText,
    BackwardsText = 38,
    OnlySelectionText,
    NotFoundText = 43,
    ReplacedText,
    FromStartText = 46,
    TemplatesText,
    OkText = 50,
    CancelText,
    CompletionText = 53,
};

TZSCEX::TZSCEX(TComponent* owner) : TWinControl(owner, new ScriptPage, true) {
    SetSurface(Page().viewport());
    Page().Completion.OnlyReturnsObject = [this](const QString& member) { return OnlyReturnsObject(member); };
}

ScriptPage& TZSCEX::Page() const { return static_cast<ScriptPage&>(*Widget()); }

QString TZSCEX::SourceCode() const { return Page().toPlainText().replace(u'\n', u"\r\n"_s); }
void TZSCEX::SetSourceCode(const QString& text) { Page().setPlainText(text); }

// --- Commands ---

void TZSCEX::SetLangResource(const QString& lines) { texts_ = lines.split(u"\r\n"_s); }

void TZSCEX::AddCommand(const QString& text, const QString& keys, const std::function<void()>& command) {
    auto* const action = new QAction(text, Widget());
    action->setShortcut(QKeySequence(keys));
    action->setShortcutContext(Qt::WidgetShortcut);
    action->setShortcutVisibleInContextMenu(true);
    QObject::connect(action, &QAction::triggered, this, [command] { Guarded(command); });
    Widget()->addAction(action);
}

void TZSCEX::ActivateResource() {
    if (!Widget()->actions().isEmpty()) return;
    const auto separate = [this] {
        auto* const line = new QAction(Widget());
        line->setSeparator(true);
        Widget()->addAction(line);
    };
    AddCommand(Label(UndoText), u"Ctrl+Z"_s, [this] { Page().undo(); });
    AddCommand(Label(RedoText), u"Ctrl+Y"_s, [this] { Page().redo(); });
    separate();
    AddCommand(Label(CutText), u"Ctrl+X"_s, [this] { Page().cut(); });
    AddCommand(Label(CopyText), u"Ctrl+C"_s, [this] { Page().copy(); });
    AddCommand(Label(PasteText), u"Ctrl+V"_s, [this] { Page().paste(); });
    AddCommand(Label(DeleteText), {}, [this] { Page().textCursor().removeSelectedText(); });
    AddCommand(Label(SelectAllText), u"Ctrl+A"_s, [this] { Page().selectAll(); });
    separate();
    AddCommand(Label(FindText), u"Ctrl+F"_s, [this] { Find(false); });
    AddCommand(Label(FindNextText) + u"\tF3"_s, {}, [this] { RepeatFindRep(false); });
    AddCommand(Label(FindPreviousText) + u"\tShift+F3"_s, {}, [this] { RepeatFindRep(true); });
    AddCommand(Label(ReplaceText), u"Ctrl+H"_s, [this] { Find(true); });
    AddCommand(Label(GoToLineText), u"Ctrl+G"_s, [this] { GoToLine(); });
    separate();
    AddCommand(Label(CompletionText), u"Ctrl+Space"_s, [this] { Page().Complete(); });
    AddTemplates();
}

void TZSCEX::AddTemplates() {
    auto* const menu = new QMenu(Widget());
    for (const Template& block : templates)
        menu->addAction(QString::fromUtf16(block.name),
                        [this, &block] { Page().InsertBlock(QString::fromUtf16(block.text)); });
    menu->menuAction()->setText(Label(TemplatesText));
    Widget()->addAction(menu->menuAction());
}

bool TZSCEX::HandleWidgetEvent(QEvent& event) {
    if (event.type() != QEvent::ContextMenu) return TWinControl::HandleWidgetEvent(event);
    QMenu menu;
    menu.addActions(Widget()->actions());
    if (!menu.isEmpty()) menu.exec(static_cast<QContextMenuEvent&>(event).globalPos());
    return true;
}

void TZSCEX::GoToLine() {
    QInputDialog dialog(Widget());
    dialog.setInputMode(QInputDialog::IntInput);
    dialog.setWindowTitle(Label(LineNumberText));
    dialog.setLabelText(Label(LineNumberText));
    dialog.setOkButtonText(Label(OkText));
    dialog.setCancelButtonText(Label(CancelText));
    dialog.setIntRange(1, Page().blockCount());
    dialog.setIntValue(Page().textCursor().blockNumber() + 1);
    if (dialog.exec() == QDialog::Accepted)
        Page().setTextCursor(QTextCursor(Page().document()->findBlockByNumber(dialog.intValue() - 1)));
}

// --- Completion ---

void TZSCEX::AddDispatch(const QString& name, std::shared_ptr<AutomationObject> object) {
    Page().Completion.AddObject(name, std::move(object));
}

// --- Search ---

void TZSCEX::ShowMessage(TextIndex text, const QString& more) const { Application().MessageBox(Label(text) + more); }

void TZSCEX::Find(bool replaces) {
    search_.Texts = {.Title = Label(replaces ? ReplaceText : FindText).remove(u'&'),
                     .Wanted = Label(WantedText),
                     .Replacement = Label(ReplacementText),
                     .MatchCase = Label(MatchCaseText),
                     .WholeWord = Label(WholeWordText),
                     .Backwards = Label(BackwardsText),
                     .OnlySelection = Label(OnlySelectionText),
                     .All = Label(ReplaceAllText),
                     .Ok = Label(OkText),
                     .Cancel = Label(CancelText)};
    search_.Replaces = replaces;
    const QString selected = Page().textCursor().selectedText();
    if (!selected.isEmpty() && !selected.contains(QChar::ParagraphSeparator)) search_.Wanted = selected;
    if (!search_.Execute()) return;
    if (search_.Replaces && search_.All)
        ReplaceAll();
    else
        RepeatFindRep(search_.Backwards);
}

QTextCursor TZSCEX::FindFrom(const QTextCursor& start, bool backwards) const {
    QTextDocument::FindFlags flags;
    flags.setFlag(QTextDocument::FindBackward, backwards);
    flags.setFlag(QTextDocument::FindCaseSensitively, search_.MatchCase);
    return Page().document()->find(PatternOf(search_), start, flags);
}

bool TZSCEX::IsMatch(const QTextCursor& selection) const {
    QTextCursor start = selection;
    start.setPosition(selection.selectionStart());
    const QTextCursor found = FindFrom(start, false);
    return selection.hasSelection() && found.selectionStart() == selection.selectionStart() &&
           found.selectionEnd() == selection.selectionEnd();
}

// Replaces the selected match if the user is replacing, then selects the next match.
void TZSCEX::RepeatFindRep(bool Backwards) {
    if (search_.Wanted.isEmpty()) return;
    QTextCursor here = Page().textCursor();
    const bool replaces = search_.Replaces && IsMatch(here);
    if (replaces) {
        const int start = here.selectionStart();
        here.insertText(search_.Replacement);
        if (Backwards) here.setPosition(start);
        Page().setTextCursor(here);
    }
    QTextCursor found = FindFrom(here, Backwards);
    if (found.isNull()) {
        QTextCursor edge(Page().document());
        if (Backwards) edge.movePosition(QTextCursor::End);
        found = FindFrom(edge, Backwards);
        if (found.isNull()) return replaces ? void() : ShowMessage(NotFoundText);
        if (Application().MessageBox(Label(FromStartText), {}, TApplication::Question, TApplication::YesNo) != mrYes)
            return;
    }
    Page().setTextCursor(found);
}

void TZSCEX::ReplaceAll() {
    QTextCursor end = Page().textCursor();
    QTextCursor here(Page().document());
    if (search_.OnlySelection) {
        here.setPosition(end.selectionStart());
        end.setPosition(end.selectionEnd());
    } else {
        end.movePosition(QTextCursor::End);
    }
    int count = 0;
    QTextCursor change(Page().document());
    change.beginEditBlock();
    for (here = FindFrom(here, false); !here.isNull() && here.selectionEnd() <= end.position();
         here = FindFrom(here, false)) {
        here.insertText(search_.Replacement);
        ++count;
    }
    change.endEditBlock();
    ShowMessage(count ? ReplacedText : NotFoundText, count ? u' ' + QString::number(count) : QString());
}

#include "moc_zscex.cpp"
