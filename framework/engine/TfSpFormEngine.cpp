/*
 * Packs the save records into one image for sending, and puts the records of a received image in
 * place of the player's. The menu starts a thread in one of two modes: OnThreadExecute does the
 * transfer, then OnThreadSuccess or OnThreadFailure tells the player the outcome. A received image
 * is checked completely before a file is moved, and a failed write puts the old files back. With
 * Error set, the screen offers nothing but sending, asks no further question and ends the
 * application when it is left.
 */
#include "framework/engine/TfSpFormEngine.h"

#include "base/app/IApplication.h"
#include "base/app/dialogs/Dialog.h"
#include "base/app/dialogs/MainPanel.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/io/RecordStore.h"
#include "base/io/StreamUtil.h"
#include "base/port/Config.h"
#include "base/port/JThread.h"
#include "base/port/Log.h"
#include "base/port/UiThread.h"
#include "base/text/Language.h"
#include "framework/core/NoServerException.h"
#include "framework/core/R.h"
#include "framework/core/ServiceHub.h"
#include "framework/data/TfSaveManager.h"
#include "framework/engine/TfMain.h"
#include "framework/widgets/Window.h"
#include "framework/world/surfaces/TfGameView.h"
#include "host/Settings.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace tarvex::framework {
namespace {

constexpr int kStore = 0;
constexpr int kSend = 0, kReceive = 1;  // rows of the menu
constexpr int kRowStep = 29, kRowHeight = 16;
constexpr int kCodeLength = 12;
/// What was reached stays on the screen for a moment.
constexpr int kEndMs = 100;

// --- Images: the mark, the version, the application type, a filler; then each record after its length ------

constexpr std::uint8_t kMark[] = {'s', 'a', 'v', 'e'};
// Four bytes of mark and one each for the version, the type and the filler, as SendSave writes
// them.
constexpr std::size_t kHeaderSize = 7;

bool IsImage(ByteView image) {
    // The size is tested first, so that taking the mark here and skipping the header in RecordsOf
    // stay within the image.
    return image.size() >= kHeaderSize && std::ranges::equal(image.first(std::size(kMark)), kMark);
}

// The views point into the image, which must outlive them. There is no count of records: reading
// goes on to the end, and an image of just the header gives an empty list.
std::vector<ByteView> RecordsOf(ByteView image) {
    std::vector<ByteView> records;
    InputStream stream(image.subspan(kHeaderSize));
    while (stream.Available() > 0)
        records.push_back(stream.Take(StreamUtil::ReadInt(stream)));
    return records;
}

/// Those of the player stay in a folder of their own beside them, with their backups; returns its name. A
/// record without bytes is a save that the sender doesn't have.
Text ReplaceRecords(const std::vector<ByteView>& records) {
    const Storage files = Storage::Open(Storage::MEDIA_RECORDSTORE).value();
    const Text replaced = files.GetFreeName(u"replaced/");
    // Each index stands for a save and its backup. An image with 2 records touches the four files
    // of saves 0 and 1; a save with a higher index stays where it is.
    const auto forEachFile = [&](const auto& action) {
        for (int i = 0; i < std::ssize(records); i++) {
            action(RecordStore::GetFileName(kStore, i));
            action(RecordStore::GetBackupFileName(kStore, i));
        }
    };
    // Tells the rollback what a file without a copy in the folder is. While files are still being
    // moved, it is a save of the player that hasn't been moved yet and must stay; afterwards it
    // comes from the image and has to go.
    bool isCleared = false;
    try {
        forEachFile([&](const Text& name) {
            if (files.Exists(name)) files.Rename(name, Concat(replaced, name));
        });
        isCleared = true;
        for (int i = 0; i < std::ssize(records); i++) {
            const ByteView record = records[static_cast<std::size_t>(i)];
            // The old file has been moved away already, so skipping an empty record leaves that
            // save absent.
            if (!record.empty()) RecordStore::WriteRecord(kStore, i, record);
        }
    } catch (const std::exception&) {
        // Goes over the same names as the move: what was moved gets its old name back, and what
        // was only written from the image is deleted.
        forEachFile([&](const Text& name) {
            if (files.Exists(Concat(replaced, name)))
                files.Rename(Concat(replaced, name), name);
            else if (isCleared)
                files.Delete(name);
        });
        // The folder goes last, once the player's files are out of it.
        files.Delete(replaced);
        throw;
    }
    return replaced;
}

// --- Dialogs -----------------------------------------------------------------------------------------------

void Tell(const Text& title, const Text& message) {
    Dialog::Ask(Dialog::DIALOG_INFO, title, message);
}

// The answer arrives through the callback, and any button but yes counts as no. Callers capture
// Self(this) so that the engine is still there when it comes.
void Ask(const Text& title, const Text& question, std::function<void(bool yes)> onAnswer) {
    const auto dialog = Make<Dialog>(Dialog::DIALOG_YESNO, title);
    dialog->SetText(question);
    dialog->Show([onAnswer = std::move(onAnswer)](int answer) { onAnswer(answer == Dialog::BUTTON_YES); });
}

/// The kind of error, without its message.
Text NameOf(const std::exception_ptr& error) {
    // An exception_ptr can't be inspected directly, so the error is thrown again and caught by
    // type.
    try {
        std::rethrow_exception(error);
    } catch (const Exception& known) {
        return known.Name();
    } catch (...) {
        return u"std::exception";
    }
}

}  // namespace

// --- Saves -------------------------------------------------------------------------------------------------

Bytes TfSpFormEngine::SendSave() {
    OutputStream image;
    image.Write(kMark);
    image.Write('0');
    image.Write(Config::APPLI_TYPE);
    image.Write(0xFF);
    const RecordStore store = RecordStore::OpenRecordStore(kStore);
    for (int i = 0, count = store.GetNumRecords(); i < count; i++) {
        const Bytes record = store.ReadRecord(i);
        // The length is written even when it is 0. The place in the image is the index of the
        // save, so a gap left out would shift all that follow.
        StreamUtil::WriteInt(image, static_cast<int>(record.size()));
        image.Write(record);
    }
    return std::move(image).ToByteArray();
}

Text TfSpFormEngine::RecvData(ByteView image) {
    // RecordsOf reads the whole image before ReplaceRecords starts, so a length that can't be read
    // fails before a file is moved.
    return IsImage(image) ? ReplaceRecords(RecordsOf(image)) : nullptr;
}

// --- The menu ----------------------------------------------------------------------------------------------

void TfSpFormEngine::PostInit() {
    const RecordStore store = RecordStore::OpenRecordStore(kStore);
    dataSize_ = 0;
    for (int i = 0, count = store.GetNumRecords(); i < count; i++)
        dataSize_ += std::max(0, store.GetRecordSize(i));
    if (Error) errorName_ = NameOf(Error);
    // ThreadStart uses this controller, so it can't be called before PostInit has run.
    Thread = Make<ThreadController>(this);
}

bool TfSpFormEngine::PreUpdate() {
    Canvas& canvas = Canvas::GetInstance();
    // With an error the second row isn't offered, so the selection stays on sending.
    if (!Error) {
        for (const int key : {Canvas::KEY_UP, Canvas::KEY_DOWN}) {
            // With two rows, up and down both come to a swap.
            if (canvas.CheckKeyRepeat(key)) select_ = select_ == kSend ? kReceive : kSend;
        }
    }
    if (canvas.CheckKeyPulse(Canvas::KEY_SELECT)) {
        if (select_ == kSend)
            SendSaves();
        else
            AskForCode();
    } else if (TfSoftLabel::MODORU.IsPush()) {
        Checked(Form).Pop();
        // TfMain left the application running because this form was open, so after an error
        // leaving it has to end the program.
        if (Error) TfFormBase::app_().Terminate();
    }
    return true;
}

void TfSpFormEngine::SendSaves() {
    // With an error, the player has agreed already.
    if (Error) return ThreadStart(THMODE_SEND);
    Ask(u"確認", u"お問合せデータを送信します\n個人情報は送信されません", [self = Self(this)](bool yes) {
        if (yes) self->ThreadStart(THMODE_SEND);
    });
}

void TfSpFormEngine::AskForCode() {
    // Only a debug build without PTW asks about the developers' file; otherwise the panel for the
    // code opens at once.
    if (!Config::DEBUG || Config::PTW) return EnterCode();
    Ask(u"※デバッグ※", u"'save.bin'をダウンロードしますか？", [self = Self(this)](bool yes) {
        if (yes)
            self->ThreadStart(THMODE_RECV, Text(u""));
        else
            self->EnterCode();
    });
}

void TfSpFormEngine::EnterCode() {
    const auto panel = Make<MainPanel>(u"サポート専用\nお問合せｺｰﾄﾞを入力して下さい", recvId_, kCodeLength,
                                       MainPanel::TextBox::NUMBER, u"お問合せｺｰﾄﾞ");
    panel->Show(Canvas::GetInstance(), [self = Self(this)](const Text& entered) {
        // "save" is a file for developers.
        const Text code = entered == u"save" ? Text(u"sava") : entered;
        if (code.IsEmpty()) return;
        // Kept so that the next panel is given the code entered last.
        self->recvId_ = code;
        self->ThreadStart(THMODE_RECV, code);
    });
}

// DrawMenu registers each row's touch area as VALUE_SELECT | row. This pair of methods reads and
// sets the selected row under that type and leaves other types alone.
TouchValue TfSpFormEngine::GetTouchValue(int type, int /*index*/) {
    return type == TfGameView::VALUE_SELECT ? TouchValue(select_) : TouchValue::Empty;
}

bool TfSpFormEngine::SetTouchValue(int type, int value) {
    if (type != TfGameView::VALUE_SELECT) return false;
    select_ = value;
    return true;
}

void TfSpFormEngine::GetSoftLabels(std::optional<int>& left, std::optional<int>& right) {
    left = TfSoftLabel::NONE;
    right = TfSoftLabel::MODORU;
}

// --- Sending and receiving ---------------------------------------------------------------------------------

void TfSpFormEngine::ThreadStart(const ThreadMode& mode, std::any args) {
    // Each run gets a new Progress, so a retry doesn't begin with the old percentage. It must
    // exist before Start, because both the transfer and DrawProgress dereference it.
    progress_ = std::make_shared<Progress>();
    Thread->Start(mode, std::move(args));
}

std::any TfSpFormEngine::OnThreadExecute(const ThreadMode& mode, const std::any& args) {
    ServiceHub& service = ServiceHub::GetInstance();
    if (mode == THMODE_RECV) {
        // The argument must hold a Text, otherwise the cast throws bad_any_cast.
        Bytes image = service.SpIn(*progress_, std::any_cast<const Text&>(args));
        JThread::Sleep(kEndMs);
        return image;
    }

    const Bytes saves = SendSave();
    Text name, information;
    // The game's hooks and the settings are used on the UI thread, while the saves are packed and
    // sent outside it. The lambda fills locals by reference, so SpOut relies on this call having
    // finished.
    RunOnUiThread([&] {
        name = GetName();
        information = GetInfomation();
        const std::string report = host::settings::GetText(TfMain::PREF_ERROR);
        if (!report.empty())
            information =
                Concat(information, information.IsEmpty() ? u"" : u"\n", u"error=", Text::FromUtf8(report));
    });
    service.SpOut(*progress_, saves, name, information, Error);
    // The stored report is deleted only after SpOut has returned. If sending throws, it stays for
    // the next try.
    RunOnUiThread([] {
        host::settings::DeleteKey(TfMain::PREF_ERROR);
        host::settings::Save();
    });
    JThread::Sleep(kEndMs);
    return {};
}

void TfSpFormEngine::OnThreadSuccess(const ThreadMode& mode, const std::any& /*args*/,
                                     const std::any& result) {
    // The result is the image that OnThreadExecute returned for this mode; sending returns an
    // empty value, which must not be cast.
    if (mode == THMODE_RECV) return OnReceiveImage(std::any_cast<const Bytes&>(result));
    Tell(u"完了",
         u"送信を完了しました。\nご協力ありがとうございます。\nサポートへのご連絡も\nお願い致します。");
}

void TfSpFormEngine::OnReceiveImage(ByteView image) {
    if (image.empty()) return Tell(u"失敗", u"ファイルが見つかりません。");
    Text replaced;
    try {
        // RecvData would ignore such data silently, so it is turned into an error here.
        // CheckRecords comes before RecvData so that unfit records are refused while the player's
        // files are still in place.
        if (!IsImage(image)) throw IllegalFileException(u"no image of saves");
        Checked(TfSaveManager::GetInstance()).CheckRecords(RecordsOf(image));
        replaced = RecvData(image);
    } catch (const std::exception& error) {
        if (Config::DEBUG) Log::Info(u"received saves", error);
        return Tell(u"失敗", u"データが壊れています。");
    }
    Tell(u"完了", Concat(Language::LT(u"受信完了しました。"), u"\n", TfSaveManager::DescribePlace(replaced)));
    // The screen is taken off before the hook runs, so OnReceived may open forms of its own
    // without this Pop removing them.
    Checked(Form).Pop();
    OnReceived();
}

bool TfSpFormEngine::OnThreadFailure(const ThreadMode& mode, const std::any& args,
                                     const std::exception_ptr& error) {
    try {
        // Thrown again to tell the errors apart: without a server there is just a message, while
        // other errors offer a retry.
        std::rethrow_exception(error);
    } catch (const NoServerException&) {
        Tell(u"失敗", NoServerException::kText);
        return true;
    } catch (const std::exception&) {  // may pass
    }
    Ask(u"確認", u"エラーが発生しました\nリトライしますか？", [self = Self(this), mode, args](bool yes) {
        // The retry reuses the mode and arguments, so the player needn't enter the code again.
        if (yes) self->ThreadStart(mode, args);
    });
    return true;
}

// --- Drawing -----------------------------------------------------------------------------------------------

void TfSpFormEngine::PostDraw(Graphics& g) {
    const WindowInfo window = Window::Draw2(&g, 0, -85, {.title = u"セーブデータの送信", .header = -1});
    if (ThreadState() != ThreadController::States::None)
        DrawProgress(g, window.Box.Top, window.Box.Bottom);
    else
        DrawMenu(g, window);
}

void TfSpFormEngine::DrawProgress(Graphics& g, int top, int bottom) {
    const Text status = Language::LT(Thread->Mode() == THMODE_SEND ? u"データの送信中" : u"データの受信中");
    const int width = g.StringWidth(status);
    // The two lines, 16 apart, are centred as a block 28 high: between 100 and 188 the first is at
    // 100 + (88 - 28) / 2 = 130.
    const auto y = static_cast<float>(top + (bottom - top - 28) / 2);
    // Runs through 0 to 3 dots in 16 frames. Frame 0 gives -1 / 4, which truncates to 0; frame 5
    // gives 1, frame 9 gives 2 and frames 13 to 15 give 3.
    const int dots = (connectFrame_++ % 16 - 1) / 4;
    g.SetColor(30, 30, 30);
    g.DrawString(Concat(status, Text(u"...").Substring(0, dots)), static_cast<float>(105 - width / 2), y);
    // Placed by the width of the status without its dots, so the percentage doesn't jump as they
    // come and go.
    g.DrawString(Concat(progress_->Value.load(), u"%"), static_cast<float>(105 + width / 2 + 19), y);
    g.DrawString(u"電源キーを押さないでください。", 120, y + 16, Graphics::ANCHOR_CENTER);
}

void TfSpFormEngine::DrawMenu(Graphics& g, const WindowInfo& window) const {
    const Rect& area = window.Area;
    const WindowInfo::BoxInfo& box = window.Box;
    const auto left = static_cast<float>(area.X);
    for (const int row : {kSend, kReceive}) {
        const auto y = static_cast<float>(area.Y + kRowStep * row);
        if (row == kReceive) {
            // A thin line between the rows: with area.Y at 100 they stand at 100 and 129, and the
            // line at 120.
            g.FillRect(static_cast<float>(box.Left + 1), static_cast<float>(area.Y + 20),
                       static_cast<float>(box.Width() - 2), 1, Graphics::GetColorOfRGB(206, 187, 153));
            // The name of the error takes the place of the second row. Returning here also leaves
            // out that row's touch area and the prompt at the foot.
            if (Error) {
                window.SetTextColor(false);
                g.DrawString(errorName_, left, y);
                return;
            }
        }
        const bool selected = row == select_;
        const auto width = static_cast<float>(area.Width + 2);
        if (selected) g.FillRect(left - 1, y - 2, width, kRowHeight, Window::SelectBackColor());
        window.SetTextColor(selected);
        if (row == kSend) {
            g.DrawString(Error ? Text(u"エラー情報を送信") : Text(u"全てのデータを送信"), left, y);
            // Rounded up to whole units of 1024 bytes: 1 and 1024 bytes give 1k, 1025 give 2k, and
            // no data gives 0k.
            g.DrawString(Concat((dataSize_ + 1023) / 1024, u"k"), static_cast<float>(area.Right()), y,
                         Graphics::ANCHOR_RIGHT);
        } else {
            g.DrawString(u"お問合せコードを入力", left, y);
        }
        TfGameView::AddTouch(&g, TfGameView::ID_DLGSEL, left - 1, y - 2, width, kRowHeight,
                             TfGameView::VALUE_SELECT | row);
        if (selected) R::Framework::Component::DrawFinger(g, left, y + 6, Dir::RIGHT);
    }
    g.DrawString(u"送る内容を選んでください", 120, static_cast<float>(window.Footer.Y),
                 Graphics::ANCHOR_CENTER, Graphics::GetColorOfRGB(60, 100, 200));
}

}  // namespace tarvex::framework
