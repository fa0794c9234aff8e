namespace Duzu;

// What players are told and asked about their accounts.
public sealed partial class LoginAccountController
{
    /// <param name="statsPopupClass">"attention_1", as statistics call it.</param>
    /// <param name="bodyToken">What is said.</param>
    /// <param name="first">The button on the left: its text, its name in statistics, what it does, and its colour.</param>
    /// <param name="second">The other one, if any.</param>
    /// <param name="bodyArgs">Values within the text.</param>
    /// <param name="title">Its heading.</param>
    internal static void ShowStatusPopup(string statsPopupClass, string bodyToken, (string Token, string Stat, Action? Do, PopupButtonColor Color) first,
        (string Token, string Stat, Action? Do, PopupButtonColor Color)? second = null, Dictionary<string, string>? bodyArgs = null, string title = "ATTENTION_TEXT")
    {
        Count("popup", "show", statsPopupClass);
        Action Press(string stat, Action? go) => () =>
        {
            Count("button", stat, statsPopupClass);
            go?.Invoke();
        };
        var other = second ?? first;
        ActionShowGenericPopup.Create(title, bodyToken, Press(first.Stat, first.Do), Press(other.Stat, other.Do), first.Token, other.Token, twoButtons: second != null, showClose: true, trackingData: "login_account_status",
            bodyArgs: bodyArgs, primaryButtonColor: first.Color, secondaryButtonColor: other.Color, continueButtonColor: first.Color).RunAction();
    }

    private static void Count(string what, string action, string statsPopupClass) => TW.StatsController.CountV2(what, 1, "auth", action, statsPopupClass, "", DuzuCache.Duid);
}
