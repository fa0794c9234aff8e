namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_PIGGY_BANK = "duzu_piggy_bank";
    /// <summary>2 lets high bets put more into the piggy bank, and tells players of it.</summary>
    public const string DUZU_MANDATORY_RAKE = "duzu_mandatory_rake";
    public const string DUZU_MIDDLE_EAST_PIGGY = "duzu_middle_east_piggy";
    /// <summary>What the lobby says of the piggy bank: 2 that it's full, 3 how long it stays, 4 both.</summary>
    public const string DUZU_PIGGY_SURFACING_LOBBY_BTN = "duzu_piggy_surfacing_lobby_btn";
    /// <summary>Above 1, the pig is the one for the level that the server names, even if the player has another level by now.</summary>
    public const string DUZU_PIGGY_SURFACING_NEW_PIGGY_SCREEN = "duzu_piggy_surfacing_new_piggy_screen";
    /// <summary>3 hides the close button of the offer to break the pig for the first two seconds.</summary>
    public const string DUZU_PIGGY_SURFACING_FULL_POPUP = "duzu_piggy_surfacing_full_popup";
    public const string DUZU_PIGGY_SURFACING_FULL_POPUP_FREQUENCY = "duzu_piggy_surfacing_full_popup_frequency";
}
