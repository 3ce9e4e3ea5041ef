// Menus as tables: Popup(L"&File"), {57665, L"E&xit", L"Ends the program"}, EndPopup(), ...
#pragma once
#include <span>

struct MenuItem {
    enum : int { popup = -1, endPopup = -2, separator = 0 };
    int id;
    const wchar_t* text = L"";
    const wchar_t* prompt = L"";  ///< shown in the status bar while the entry is marked
};
constexpr MenuItem Popup(const wchar_t* text) { return {MenuItem::popup, text}; }
constexpr MenuItem EndPopup() { return {MenuItem::endPopup}; }
constexpr MenuItem Separator() { return {MenuItem::separator}; }

struct MenuTemplate {
    int id;
    std::span<const MenuItem> items;
};
/// Makes menus known by their number. The table must live as long as the program.
void AddMenus(std::span<const MenuTemplate>);
const MenuTemplate* FindMenu(int id);
