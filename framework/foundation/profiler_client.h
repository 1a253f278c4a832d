#pragma once

#include <mutex>

#include "framework/foundation/debug_output.h"
#include "platform/services/message_pipe.h"

// Sends records to the profiler application through a pipe of the same user, and follows the settings in its replies.
// Records that nobody receives are lost. Safe in any thread.
class TZelvarProfilerClient {
public:
    explicit TZelvarProfilerClient(const QString& pipeName = u"PipeServer"_s) : pipeName_(pipeName) {}
    static TZelvarProfilerClient& Instance();  // gets the debug records when the switch PROFILER is set

    void SendProfilerData(const DebugRecord& record) noexcept;
    void Stop();
    void Resume();

private:
    bool Connect();
    void ReadReplies();
    void HandleProfilerReply(const QByteArray& reply);
    QString MessageOf(const DebugRecord& record) const;
    void SendStream(const QByteArray& bytes);

    const QString pipeName_;
    std::mutex mutex_;
    MessagePipe pipe_;
    std::optional<QByteArray> partialReply_;  // what has arrived of an unfinished reply
    bool stopped_ = false;
    bool profilerEnable_ = true;
    bool stackTraceEnable_ = false;
    bool canScreenShot_ = false;
};
