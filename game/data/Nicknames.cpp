/*
 * Keeps a nickname either equal to the table name or marked as typed, for customers and clerks
 * alike. SetNickname passes one person through Rename, UpdateNicknames gathers people through
 * UpdateAll, and both end in Update, which settles the text and FLAG2_CHANGE_NAME together.
 */
#include "game/data/Nicknames.h"

#include "base/text/Language.h"
#include "base/text/TypedText.h"
#include "game/data/Data.h"

namespace game {
namespace {

/// A name that the person has in some language is none that the player gave.
template <class Person>
void Update(const std::vector<Person*>& renamed) {
    // Runs parallel to renamed: index i means the same person in names, in renamed and in each
    // translated list.
    std::vector<Text> names;
    for (const Person* person : renamed)
        names.push_back(person->name_);
    for (const std::vector<Text>& translated : Language::TranslateIntoEach(names)) {
        for (std::size_t i = 0; i < renamed.size(); i++) {
            if (WithoutTypedMarks(renamed[i]->nickName_) == translated[i]) renamed[i]->nickName_ = names[i];
        }
    }
    // Must follow the loop above, as a nickname put back to name_ there counts as not typed here.
    for (Person* person : renamed) {
        const bool isTyped = person->nickName_ != person->name_;
        if (isTyped) person->nickName_ = AsTyped(person->nickName_);
        person->SetFlag2(Person::FLAG2_CHANGE_NAME, isTyped);
    }
}

template <class Person>
bool Rename(Person& person, const Text& typed) {
    const Text before = person.nickName_;
    person.nickName_ = typed;
    Update<Person>({&person});
    // Compared after Update, so typing a translation of the table name over that same name gives
    // false.
    return person.nickName_ != before;
}

template <class Person>
void UpdateAll(const TableView<Person>& people) {
    std::vector<Person*> renamed;
    for (Person& person : people) {
        if (person.nickName_ != person.name_) renamed.push_back(&person);
    }
    if (!renamed.empty()) Update(renamed);
}

}  // namespace

bool SetNickname(CustomerData& customer, const Text& typed) {
    return Rename(customer, typed);
}

bool SetNickname(ClerkData& clerk, const Text& typed) {
    return Rename(clerk, typed);
}

void UpdateNicknames() {
    UpdateAll(Data::customerData);
    UpdateAll(Data::clerkData);
}

}  // namespace game
