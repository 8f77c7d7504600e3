#include "host/Dialogs.h"

#include "host/Log.h"

#include <deque>

namespace host::dialogs {
namespace {

std::deque<int> answers;

}  // namespace

int Show(std::string_view title, std::string_view message, std::span<const std::string> buttons) {
    log::Line(std::string(title) + ": " + std::string(message));
    int answer = static_cast<int>(buttons.size()) - 1;
    if (!answers.empty()) {
        answer = std::clamp(answers.front(), 0, answer);
        answers.pop_front();
    }
    return answer;
}

void AddAnswer(int button) {
    answers.push_back(button);
}

void Toast(std::string_view text) {
    log::Line(text);
}

}  // namespace host::dialogs
