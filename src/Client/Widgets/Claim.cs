namespace Duzu;

/// <summary>A place that shows what the player owns, and to which it flies.</summary>
internal interface IPurseDisplay
{
    Frame Coins { get; }
    Frame Cash { get; }
    Frame? Xp => null;
    /// <summary>Above the popups, until <see cref="Lower"/> was called as often.</summary>
    void Raise() { }
    void Lower() { }
}

/// <summary>The way of a reward from the server into the purse.</summary>
public static class Claim
{
    private const float CountingTime = .7f, PopupStays = .45f;

    /// <summary>
    /// Asks for what a button promises. Who can't have it is told why. What comes flies into the purse, and the button's popup closes.
    /// Gives the answer before the flight, and null when there is none.
    /// </summary>
    /// <param name="button">Waits meanwhile.</param>
    /// <param name="path">The back end's route.</param>
    /// <param name="request">As in <see cref="Server.Call{T}"/>.</param>
    /// <param name="from">The picture of the reward; without it, it's the button.</param>
    /// <param name="closes">False for one of several rewards in a popup.</param>
    /// <param name="opening">What is to be seen before it flies: a chest that opens.</param>
    public static async Task<T?> Take<T>(Button button, string path, object? request = null, Frame? from = null, bool closes = true, Func<Task>? opening = null) where T : class, new()
    {
        if (Utils.CheckAndShowOfflinePopup()) return null;
        var arrival = UserController.Instance.Purse.Expect();
        var isTaken = false;
        Utils.ShowSpinner(button.Object);
        try
        {
            var answer = await Server.Call<T>(path, request);
            isTaken = answer.Success;
            if (isTaken) Log.Watch(Bring(arrival, button, from ?? button.Frame, closes, opening));
            else Explain(answer.ErrorCode, answer.ErrorMessage);
            return isTaken ? answer.Payload : null;
        }
        finally
        {
            if (!isTaken) arrival.Dispose();
            Utils.HideSpinner(button.Object, changeDisableState: !isTaken || !closes);
        }
    }

    /// <summary>The server may name one of our texts as its reason.</summary>
    private static void Explain(int code, string reason)
    {
        var token = code == NetworkController.RETURN_CODE_HOST_UNREACHABLE ? "LIVESERVER_CONNECTION_ISSUE_TEXT" : TWLanguageManager.Instance.ContainsToken(reason) ? reason : "SOMETHING_WENT_WRONG";
        ActionShowGenericPopup.Create("ERROR_POPUP_TITLE", token, primaryButtonText: "PRIVACY_OKAY").RunAction();
    }

    private static async Task Bring(Purse.Arrival arrival, Button button, Frame from, bool closes, Func<Task>? opening)
    {
        arrival.Complete();
        // Whoever claims hears the answer first.
        await Task.Yield();
        var popup = button.Object.GetComponentInParent<PopupComponent>();
        // Who has closed the popup meanwhile sees the purse grow, and nothing fly.
        bool IsSeen() => button.IsRunning && popup is null or { IsActive: true };
        using (arrival)
        {
            if (opening != null && IsSeen()) await opening();
            if (arrival.Amount != default && IsSeen()) await Fly(arrival, from, popup);
        }
        if (!closes || !button.Exists()) return;
        button.Interactable = true;
        if (popup is { IsActive: true }) PopupController.Instance.HidePopup(popup);
    }

    private static async Task Fly(Purse.Arrival arrival, Frame from, PopupComponent? popup)
    {
        var display = popup?.Object.GetComponentInChildren<PopupHud>() ?? (IPurseDisplay?)ActionController.Instance.GetLobbyComponentHolder()?.GetLobbyHudComponent();
        if (display == null || PopupPool.instance?.HUDLayer is not { } layer) return;
        var (place, amount) = (from.ToWorld(from.Box.Center), arrival.Amount);
        display.Raise();
        try
        {
            SoundManager.Instance.PlaySound(SOUNDS.COINWOOSH, SOUNDPOOL.COMMON);
            Utils.PunchScale(from.Object, .15f, .4f);
            Tween? first = null;
            foreach (var (art, target, much) in new[] { ("Art/coin", display.Coins, amount.Coins), ("Art/cash", display.Cash, amount.Cash), ("Art/xp", display.Xp, amount.Xp) })
                if (much > 0 && target != null) first = CoinFlight.Start(layer, art, place, target, much);
            if (first != null) await first;
            SoundManager.Instance.PlaySound(SOUNDS.COINADD, SOUNDPOOL.COMMON);
            arrival.Land(CountingTime);
        }
        // Also when the motion is cut short.
        finally { _ = Tween.Call(CountingTime, static () => { }).OnKill(display.Lower); }
        await Tween.Call(PopupStays, static () => { });
    }
}
