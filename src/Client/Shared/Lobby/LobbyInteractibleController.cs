/*
 * Turns touches on the lobby's decorations into occasional rewards. InteractablesFeature supplies
 * the percentages from a server document and, at the extended login, the number of finds so far.
 * OnElementInteracted then drops touches that come too fast, starts a new day's count where needed
 * and draws against the percentage for the current count. A winning draw asks the server, and only
 * its success moves the count to the next percentage.
 */
namespace Duzu;

/// <summary>
/// Lets players find something now and then when they touch what hangs in the lobby. The server says how likely that is, and what they find.
/// </summary>
public sealed class LobbyInteractibleController : AbstractController<LobbyInteractibleController>
{
    private const double Pause = .75;

    /// <summary>For each find of a day, the percentage of touches that bring it.</summary>
    private int[] probabilityList = [];
    /// <summary>How many finds the player has had on this day.</summary>
    private int probabilityIndex;
    /// <summary>The day of the counted finds; each day begins anew.</summary>
    private long day_;
    private double next_;
    private bool isAsking_;

    public void ParseThemeConfigData(InteractableThemeConfig config) => probabilityList = [.. config.data.Values.Select(step => step.probability)];
    /// <summary>
    /// The count is stamped with the current day, so touches on this day go on from it.
    /// </summary>
    public void OnUserExtendedLoginResponse(int counter) => (day_, probabilityIndex) = (Today, counter);

    internal static bool IsThemeExperimentOn() => ExperimentController.Variant(ExperimentNames.DUZU_INTERACTABLE_THEME) > 1;

    /// <summary>
    /// Whole days of the server's clock, from milliseconds over seconds; the player's own clock has
    /// no say in it.
    /// </summary>
    private static long Today => UserController.Instance.ServerNow / 1000 / TIME_IN_SECONDS.DAY;

    /// <summary>
    /// With percentages of 50 and 20, the first find needs a number below 50 and the second one
    /// below 20; after two finds the length check ends the draws for the day. An empty list brings
    /// no finds.
    /// </summary>
    private bool IsEventTriggered() => probabilityIndex < probabilityList.Length && Utils.GetRandomNumber(0, 100) < probabilityList[probabilityIndex];

    public void OnElementInteracted(Frame place)
    {
        // A touch within the pause is dropped before it is counted, and doesn't prolong the pause.
        if (Clock.RealTime < next_ || !IsThemeExperimentOn()) return;
        next_ = Clock.RealTime + Pause;
        // This must come before the draw, which would otherwise use yesterday's count.
        if (day_ != Today) (day_, probabilityIndex) = (Today, 0);
        TW.StatsController.CountV2("button", 1, "themed_lobby_action", "", "clicked");
        // While an answer is awaited further touches are counted in the statistics but draw
        // nothing, so two requests can't run for the same step.
        if (!isAsking_ && IsEventTriggered() && !NetworkController.Instance.IsUserOffline()) Log.Watch(GetRewardOnClick(place));
    }

    private async Task GetRewardOnClick(Frame place)
    {
        isAsking_ = true;
        // Noted before the wait, because the player may be elsewhere when the answer comes.
        var askedAt = Match.Here;
        using var arrival = UserController.Instance.Purse.Expect();
        var answer = await Server.Call<LobbyInteractableRewardResponse>("/user/interactableItems");
        isAsking_ = false;
        if (!answer.Success) return;
        probabilityIndex++;
        arrival.Complete();
        if (answer.Granted is { HasThings: true } things)
        {
            // Things have a reward flow of their own, which also gets the coins or cash that
            // arrived; returning keeps these from flying a second time.
            DuzuRewardController.Instance.TriggerRewardFlow(things, arrival.Split(arrival.Amount), askedAt);
            return;
        }
        // The touched element may be gone by now; the find still counts, only its flight is left
        // out.
        if (place.Object.Exists()) await ActionFlyRewardToHud.Create(arrival, null, FlyingReward.Of(arrival.Amount, place)).Fly();
    }
}

public sealed class InteractablesFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        new ServerDocument("InteractableConfiguration", "interTheme_version", "tw:t:InteractableThemeVersion")
        {
            IsExtended = true, None = "0", Document = "interactable", Version = "interactable.config.version",
            Take = document => LobbyInteractibleController.Instance.ParseThemeConfigData(Records.Read<InteractableThemeConfig>(document["config"])),
        },
    ];

    public override void OnExtendedLogin(UserGetExtendedResponse answer) =>
        LobbyInteractibleController.Instance.OnUserExtendedLoginResponse(Records.Read<InteractableLogin>(answer.dataNode["interactable"]).counter);
}

public static partial class ExperimentNames
{
    public const string DUZU_INTERACTABLE_THEME = "duzu_themed_interactions";
}
