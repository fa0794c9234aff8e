namespace Duzu;

// What players are told and asked about their accounts.
public sealed partial class LoginAccountController
{
    /// <param name="Label">The token of its text.</param>
    /// <param name="StatsAction">As statistics call it.</param>
    /// <param name="Color">By what it does.</param>
    /// <param name="Press">Nothing for one that only closes.</param>
    internal readonly record struct StatusButton(string Label, string StatsAction, PopupButtonColor Color, Action? Press = null);

    /// <param name="title">The heading.</param>
    /// <param name="body">What is said.</param>
    /// <param name="primary">The first button.</param>
    /// <param name="secondary">The second button; null for none.</param>
    /// <param name="statsPopupClass">"attention_1", as statistics call it.</param>
    /// <param name="trackCloseAction">Whether going away without an answer counts, too.</param>
    /// <param name="bodyArgs">Values within the text.</param>
    /// <param name="showClose">False for one that has to be answered.</param>
    /// <returns>Ends when it is gone.</returns>
    internal static Task ShowStatusPopup(string title, string body, StatusButton primary, StatusButton? secondary, string statsPopupClass,
        bool trackCloseAction = false, Dictionary<string, string>? bodyArgs = null, bool showClose = true)
    {
        void Count(string what, string action) => TW.StatsController.CountV2(what, 1, "auth", action, statsPopupClass, "", DuzuCache.Duid);
        var (actionTriggered, gone) = (false, new TaskCompletionSource());
        Action Press(StatusButton button) => () =>
        {
            actionTriggered = true;
            Count("button", button.StatsAction);
            button.Press?.Invoke();
        };
        Count("popup", "show");
        var other = secondary ?? primary;
        var message = ActionShowGenericPopup.Create(title, body, Press(primary), Press(other), primary.Label, other.Label, twoButtons: secondary != null,
            showClose: showClose, trackingData: "login_account_status",
            backButtonClose: showClose, bodyArgs: bodyArgs, primaryButtonColor: primary.Color, secondaryButtonColor: other.Color,
            continueButtonColor: primary.Color);
        message.RunAction();
        if (message.popup_?.PopupComponent is not { } popup) return Task.CompletedTask;
        void OnHide()
        {
            popup.RemoveHideDelegate(OnHide);
            Count("popup", "hide");
            if (trackCloseAction && !actionTriggered) Count("button", "close");
            gone.TrySetResult();
        }
        popup.AddHideDelegate(OnHide);
        return gone.Task;
    }

    /// <returns>Whether the player would like to try again.</returns>
    internal static async Task<bool> ShowErrorPopup(string bodyToken, Dictionary<string, string>? bodyArgs = null)
    {
        var triesAgain = false;
        await ShowStatusPopup("LOGIN_ACCOUNT_UHOH_TITLE", bodyToken, new("BTN_RETRY", "retry", PopupButtonColor.Green, () => triesAgain = true),
            new("CANCEL_TOKEN", "cancel", PopupButtonColor.Red), "link_error", bodyArgs: bodyArgs);
        return triesAgain;
    }

    /// <summary>Whether the last answer has told of a link that wasn't there before.</summary>
    private bool hasNewLink_;

    /// <summary>
    /// Says that an account is linked. What else the server knows of the player by now comes with a new login, which nobody wants in the middle of a game.
    /// </summary>
    internal static void ShowSuccessPopup(string bodyToken, Dictionary<string, string> bodyArgs)
    {
        var reloads = ApplicationController.Instance.ReloadCount;
        ShowStatusPopup("LOGIN_ACCOUNT_ALL_SET_TITLE", bodyToken,
            new("OKAY_TOKEN", "awesome", PopupButtonColor.Green, () =>
            {
                if (Instance.hasNewLink_ && ApplicationController.Instance.ReloadCount == reloads && SceneController.Instance.IsInLobby()) Relogin();
            }),
            null, "all_set", bodyArgs: bodyArgs, showClose: false);
    }
}
