/*
 * Turns touches in the lobby into occasional rewards. OnLogin fills a queue of chances,
 * OnElementInteracted draws against the foremost, and a win lets GetRewardOnClick ask the server
 * and fly the reward to the purse.
 */
namespace Duzu;

/// <summary>Whoever touches what hangs in the lobby finds something now and then. The server says how likely, and what.</summary>
public sealed class LobbyInteractibleController : AbstractController<LobbyInteractibleController>
{
    private const double Pause = .75;

    /// <summary>Percent, for each find that is left today.</summary>
    private readonly Queue<int> probabilityList = new();
    private double next_;
    private bool isAsking_;

    public void OnLogin(JSONNode finds)
    {
        // A new login replaces what was left of the former chances.
        probabilityList.Clear();
        foreach (var chance in finds) probabilityList.Enqueue(chance.Int);
    }

    public void OnElementInteracted(Frame place)
    {
        if (Clock.RealTime < next_) return;
        // Touches that win nothing start the pause, too.
        next_ = Clock.RealTime + Pause;
        TW.StatsController.CountV2("button", 1, "themed_lobby_action", "", "clicked");
        // One question at a time: while an answer is awaited, touches are counted but draw
        // nothing.
        if (!isAsking_ && probabilityList.TryPeek(out var chance) && Utils.GetRandomNumber(0, 100) < chance && !NetworkController.Instance.IsUserOffline()) Log.Watch(GetRewardOnClick(place));
    }

    private async Task GetRewardOnClick(Frame place)
    {
        isAsking_ = true;
        // The chance is spent before the answer, even if the call fails.
        probabilityList.Dequeue();
        // Disposed on every way out, but completed only after a success.
        using var arrival = UserController.Instance.Purse.Expect();
        var answer = await Server.Call<LobbyFind>("/user/interactableItems");
        isAsking_ = false;
        // Another device may have found them.
        if (answer.Payload is not { left: > 0 }) probabilityList.Clear();
        if (!answer.Success) return;
        arrival.Complete();
        if (place.Object.Exists()) await PurseFlight.Start(arrival, null, PurseFlight.Cargo.Of(arrival.Amount, place));
    }
}

public static partial class LoginSteps
{
    public static readonly bool Interactibles = Extended.Add(answer => LobbyInteractibleController.Instance.OnLogin(answer.dataNode["interactable"]));
}
