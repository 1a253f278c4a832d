#pragma once

#include "platform/runtime/text.h"

// How the suite writes texts that not everyone who opens a table or listens on a line shall read.

// Passwords and the like that must come back: enciphered under the installation's key (setting "MetinAnahtari"), which
// all its programs share, and printable. What was never scrambled comes back as it is, so that values from before stay
// readable. Key 0 is the usual one.
QString ScrambleTextDir(const QString& text, bool scramble, int key = 0);
inline QString UnscrambleText(const QString& text, int key = 0) { return ScrambleTextDir(text, false, key); }
// The bytes behind the printable groups.
QByteArray DecodeScrambleGroups(const QString& text);

// Names of users as their table keeps them. Letters change places with letters of the same case, so that such a name
// still fits its column and equals another without regard to case. Raises EZelvarWarning for a selector other than 0
// and 1.
void ShiftScrambleText(QString& text, bool scramble, int selector = 0);
QString ScrambledUserName(QString name);
QString PlainUserName(QString stored);
// Their passwords must come back, as dynamic programs log in with them: enciphered behind a mark. Older ones have the
// form of names.
QString ScrambledUserPassword(const QString& password);
QString PlainUserPassword(const QString& stored);

// The mark by which the database knows that a session belongs to the suite.
QString GetZelDbSifre();

// Drawn from A to Z and 0 to 9.
QString RandomCode(int length);

// What the notification and approval services ask of a caller: who asks and when, enciphered under the key that the
// site has agreed with them (setting "ServisAnahtari"). Without that key there is no token, and they refuse the call.
QString BuildAuthToken(const QString& text, const QString& data);
// A text that came back from them. One that is not enciphered, or under another key, stays as it is.
QString ApplyOwnCipher(const QString& text, const QString& key = {});
