// Draws set plays: where five attackers and the ball are at each step, who sets a screen on whom, and where
// the defenders stand. "play" runs one on the court (play_back.h). What is saved has the form of the game's
// set plays, which it can edit in their own files.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "core/value.h"
#include "engine/sprites/sprite.h"
#include "engine/stage/stage.h"
#include "engine/texts/label.h"
#include "engine/widgets/panel.h"

class cFormationEditor;

// One of the forty places for a play. It counts as empty while it reads "N/A".
class cFormation_button : public Sprite {
public:
    cFormation_button(cFormationEditor& editor, int id);
    void selectFormation();
    void updateLabel();
    void createFormation(); // a new play is there
    bool isEmptyFormation() const;

    const int formation_id;
    Sprite& border;

private:
    cFormationEditor& editor;
    Label& label;
};

class cFormationEditor : public Scene {
public:
    // With what the file holds. The usual one is "preset-tactics.txt" in the writable folder.
    explicit cFormationEditor(std::string file = "");
    void save_record(); // into the same file

    // Posts are the marks on the court: 1 to 5 the defenders, 6 to 10 the attackers, 11 the ball.
    void selectTimeLine(int step);
    void resetPostsPosition(int play);
    void selectPost(int post);
    void unselectPost();

    void newFormation();
    void renameFormation();
    void cloneStep();
    void deleteStep();
    void playFormation();
    void chooseScreen(int target); // whose man the selected attacker goes to; once more: nobody's

    Value formation_data = Value::record();
    cFormation_button* current_select_formation = nullptr;
    int currentStep = 1;

    Value play() const; // the selected one, or nothing
    int steps() const;
    void showSelected(); // after another play was selected, or made

    Node& node_posts;
    std::array<Sprite*, 11> posts{};
    std::vector<cFormation_button*> formations;

private:
    friend class cFormation_button;
    void load_record();
    void addCourt();
    void addPosts();
    void addCommands();
    void addStepCommands();
    void addScreenChoice();
    void say(const std::string& text);
    Label& addWord(Node& to, const std::string& text, double size, Vec2 at, std::function<void()> tap);
    void dragPost(int post, Vec2 way);
    void showArrows();
    void showScreenChoice();
    Value pointOf(int post) const;
    Vec2 placeOf(const Value& point) const;

    const std::string file;
    std::string damaged; // what it held, if that couldn't be read: saving keeps it beside the new one
    Sprite& court;
    Label& news; // whether it was saved, and where
    Node* button_new_formation = nullptr;
    Node* button_rename = nullptr;
    std::vector<Label*> all_time_lines, all_timeline_buttons;
    std::array<Sprite*, 5> all_post_2_screen{};
    std::array<Panel*, 5> arrows{};
    int selectedPost = 0;
};
