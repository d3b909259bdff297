#include "engine/input/detail/control_path.h"

#include "engine/input/device.h"

static char Lower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; }

bool SameText(std::string_view a, std::string_view b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](char x, char y) { return Lower(x) == Lower(y); });
}

bool MatchesName(std::string_view pattern, std::string_view name) {
    size_t star = pattern.find('*');
    if (star == pattern.npos) return SameText(pattern, name);
    if (name.size() < star || !SameText(pattern.substr(0, star), name.substr(0, star))) return false;
    std::string_view rest = pattern.substr(star + 1);
    for (size_t from = star; from <= name.size(); ++from)
        if (MatchesName(rest, name.substr(from))) return true;
    return false;
}

ControlPath::ControlPath(std::string_view text) {
    size_t at = text.find('/');
    if (text.starts_with('<')) {
        size_t end = text.find('>');
        if (end == text.npos) return;
        layout = text.substr(1, end - 1);
        at = text.find('/', end);
    }
    while (at < text.size()) {
        size_t next = text.find('/', at + 1);
        names.push_back(text.substr(at + 1, next == text.npos ? next : next - at - 1));
        at = next;
    }
}

bool ControlPath::Fits(const InputDevice& device) const { return layout.empty() || device.IsA(layout); }

static bool Fits(const Control& control, std::string_view name) {
    if (!name.starts_with('{') || !name.ends_with('}')) return control.IsNamed(name);
    name = name.substr(1, name.size() - 2);
    return std::any_of(control.usages.begin(), control.usages.end(), [&](auto& usage) { return SameText(usage, name); });
}

static void CollectBelow(const std::vector<Control*>& controls, std::span<const std::string_view> names, std::vector<Control*>& found) {
    for (Control* control : controls) {
        if (!Fits(*control, names[0])) continue;
        if (names.size() == 1) found.push_back(control);
        else CollectBelow(control->children, names.subspan(1), found);
    }
}

void ControlPath::Collect(const InputDevice& device, std::vector<Control*>& found) const {
    if (!names.empty() && Fits(device)) CollectBelow(device.Top(), names, found);
}
