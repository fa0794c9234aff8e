using System.Collections;

namespace Duzu;

/// <summary>What only some claims need: see <see cref="Claim.Take"/>.</summary>
public sealed record ClaimMore<T>
{
    /// <summary>
    /// Called before the reward flies, to show something first or to let the money fly in another way: what has landed by then doesn't fly again.
    /// </summary>
    public Func<Purse.Arrival, Task>? Opening { get; init; }
    /// <summary>Checks the answer. When it returns false nothing is shown, though the player may own the reward.</summary>
    public Func<T, Task<bool>>? Confirm { get; init; }
    /// <summary>Shows all rewards at once in a popup: <see cref="GrantedRewardsPopup.With"/>.</summary>
    public Func<DuzuRewards, IEnumerator>? ShownBy { get; init; }
    /// <summary>
    /// Makes the next request from an answer, for rewards that can only be asked for one after the other; null after the last. They are shown
    /// together.
    /// </summary>
    public Func<T, object?>? Next { get; init; }
    /// <summary>Says why there is nothing, in place of <see cref="Claim.Explain(int, string)"/>.</summary>
    public Action<int, string>? Refused { get; init; }
    /// <summary>Gets the answer of a refusal, which may have the present state.</summary>
    public Action<T>? Corrected { get; init; }
    /// <summary>The type of a chest out of which all rewards are shown to come; empty for none.</summary>
    public string Chest { get; init; } = "";
    /// <summary>The type of a chest that the answer doesn't name.</summary>
    public string PromisedChest { get; init; } = "";
    /// <summary>Called when the player has pressed the button under the first of the rewards that are shown card by card.</summary>
    public Action? Collected { get; init; }
    /// <summary>Whether the rewards are left from an event that is over. Their things aren't shown in play afterwards, one by one.</summary>
    public bool IsLeft { get; init; }
    /// <summary>Called when the player has collected the reward already, on another device: it's offered no more.</summary>
    public Action? Gone { get; init; }
    /// <summary>Whether the answer may come without a signature: not every server signs it.</summary>
    public bool IsUnsigned { get; init; }
}

/// <summary>Collects rewards: asks the server, lets money fly into the purse, and shows things.</summary>
public static class Claim
{
    private const string CollectedAlready = "COLLECTED_ALREADY";

    /// <summary>
    /// Collects what a button promises. If the server refuses it, the player is told why. Money flies into the purse, things are shown, and the button's
    /// popup closes. Returns the answer before the flight, and null when there is none.
    /// </summary>
    /// <param name="button">The button that was pressed; it waits for the answer.</param>
    /// <param name="path">The back end's route.</param>
    /// <param name="request">As in <see cref="Server.Call{T}"/>.</param>
    /// <param name="from">The picture from which money flies; the button when it's null.</param>
    /// <param name="closes">False for one of several rewards in a popup.</param>
    public static async Task<T?> Take<T>(Button button, string path, object? request = null, Frame? from = null, bool closes = true,
        ClaimMore<T>? more = null) where T : class, new()
    {
        more ??= new();
        if (Utils.CheckAndShowOfflinePopup()) return null;
        var arrival = UserController.Instance.Purse.Expect();
        var popup = button.Object.GetComponentInParent<PopupComponent>()?.Showing;
        var (isTaken, askedAt) = (false, Match.Here);
        Utils.ShowSpinner(button.Object);
        try
        {
            var answer = await Ask<T>(path, request, !more.IsUnsigned);
            if (!answer.Success)
            {
                Refuse(answer, more, closes ? popup : null);
                return null;
            }
            if (more.Confirm != null && !await more.Confirm(answer.Payload!)) return null;
            isTaken = true;
            if (more.Next != null) answer = await TakeMore(path, answer, more.Next);
            if (answer.Granted is { } granted)
            {
                granted.OnCollectClicked = more.Collected;
                foreach (var chest in granted.chests?.Where(chest => chest.type.Length == 0) ?? []) chest.type = more.PromisedChest;
                if (more.Chest.Length > 0) granted.AddRewardsAsChest(more.Chest);
            }
            Log.Watch(Bring(arrival, button, from ?? button.Frame, popup, closes, askedAt, answer.Granted, more));
            return answer.Payload;
        }
        finally
        {
            if (!isTaken) arrival.Dispose();
            Utils.HideSpinner(button.Object, changeDisableState: !isTaken || !closes);
        }
    }

    /// <summary>Explains a refusal.</summary>
    /// <param name="offer">The popup with the reward, which closes when the player has collected it already.</param>
    private static void Refuse<T>(ResponsePayload<T> answer, ClaimMore<T> more, PopupShowing? offer) where T : class
    {
        Explain(answer, more.Refused);
        if (answer.Payload is { } told) more.Corrected?.Invoke(told);
        if (answer.ErrorMessage != CollectedAlready) return;
        if (more.Gone == null)
        {
            // Features without a Gone of their own get the present state from the server.
            UserController.Instance.StartExtendedUserDataGet();
            return;
        }
        more.Gone();
        offer?.Hide();
    }

    /// <summary>Sends a request that gives or takes something. An empty answer counts as a failure, so that all stays as it is.</summary>
    public static async Task<ResponsePayload<T>> Ask<T>(string path, object? request = null, bool validateChecksum = true) where T : class, new()
    {
        var answer = await Server.Call<T>(path, request, validateChecksum);
        if (answer is { Success: true, IsEmpty: true }) (answer.Success, answer.ErrorCode) = (false, NetworkController.RETURN_CODE_BAD_RESPONSE);
        return answer;
    }

    /// <summary>
    /// Sends the requests that follow the first one, and returns the last answer, with all that was granted. A refusal ends them: what came before it
    /// is the player's.
    /// </summary>
    private static async Task<ResponsePayload<T>> TakeMore<T>(string path, ResponsePayload<T> answer, Func<T, object?> next) where T : class, new()
    {
        while (next(answer.Payload!) is { } request && await Ask<T>(path, request) is { Success: true } more)
        {
            more.Granted = answer.Granted == null ? more.Granted
                : more.Granted == null ? answer.Granted
                : DuzuRewardsMerger.Merge([answer.Granted, more.Granted]);
            answer = more;
        }
        return answer;
    }

    /// <summary>Says why the server has refused something: at once, or in the lobby when a game has begun since the player asked for it.</summary>
    /// <param name="say">Says it in another way; null for <see cref="Explain(int, string)"/>.</param>
    public static void Explain<T>(ResponsePayload<T> answer, Action<int, string>? say = null) where T : class =>
        LobbyTurn.ShowUnlessPlaying(() => (say ?? Explain)(answer.ErrorCode, answer.ErrorMessage), answer.AskedAt);

    /// <summary>Says why something hasn't happened. The server may name one of our texts as its reason.</summary>
    public static void Explain(int code, string reason) =>
        ActionShowGenericPopup.Create("ERROR_POPUP_TITLE", NetworkController.ReasonOf(code, reason), primaryButtonText: "PRIVACY_OKAY").RunAction();

    /// <summary>Explains a refusal, and asks the server for the present state: the offer may have changed, or been used up on another device.</summary>
    public static void ExplainAndRenew(int code, string reason)
    {
        Explain(code, reason);
        if (code != NetworkController.RETURN_CODE_HOST_UNREACHABLE) UserController.Instance.StartExtendedUserDataGet();
    }

    /// <summary>Says that the server can't be reached.</summary>
    public static void ExplainSilence() => Explain(NetworkController.RETURN_CODE_HOST_UNREACHABLE, "");

    private static async Task Bring<T>(Purse.Arrival arrival, Button button, Frame from, PopupShowing? popup, bool closes, string? askedAt,
        DuzuRewards? granted, ClaimMore<T> more)
    {
        arrival.Complete();
        var money = FlyingReward.Of(arrival.Amount, from);
        // The caller gets the answer first, and may take the button away.
        await Task.Yield();
        // Who has closed the popup meanwhile sees the purse grow, and nothing fly.
        bool IsSeen() => popup?.IsOpen ?? button.IsRunning;
        // Things are shown together with the money that comes with them.
        var isShown = granted != null && (granted.HasThings || more.ShownBy != null);
        // Rewards that stand on cards fly from there, unless all of them come out of one chest.
        var cards = IsSeen() && more.Chest.Length == 0 ? popup?.Popup.Object.GetComponentInChildren<RewardCards>() : null;
        try
        {
            if (more.Opening != null && IsSeen()) await more.Opening(arrival);
            if (cards != null)
            {
                await cards.Fly(arrival);
                // A thing that the player has already comes as money, which no card has promised. The money of chests flies as they are opened.
                var later = granted == null ? default : granted.Money - new Money(granted.coins, granted.cash, granted.xp);
                var unseen = Money.Most(arrival.Amount - later, default);
                if (unseen != default && IsSeen()) await ActionFlyNewRewardToHud.Create(arrival, popup?.Popup, FlyingReward.Of(unseen, cards.Frame)).Fly();
            }
            else if (!isShown && arrival.Amount != default && IsSeen()) await ActionFlyNewRewardToHud.Create(arrival, popup?.Popup, money).Fly();
        }
        finally { if (!isShown) arrival.Dispose(); }
        if (isShown)
        {
            (granted!.IsSeen, granted.IsLeft, granted.ShownBy) = (cards != null, more.IsLeft, more.ShownBy);
            // What is still being shown may lie below the popup, and goes on only when that has closed.
            if (Match.HasBegunSince(askedAt) || DuzuRewardController.Instance.IsShowing) Close();
            else granted.OnShow = Close;
            DuzuRewardController.Instance.TriggerRewardFlow(granted, arrival, askedAt);
        }
        else Close();

        void Close()
        {
            if (!closes || !button.Exists()) return;
            button.Interactable = true;
            popup?.Hide();
        }
    }
}
