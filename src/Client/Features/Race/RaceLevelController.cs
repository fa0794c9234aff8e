using Vantor;

namespace Duzu;

/// <summary>The levels of a race event: each has a finish, prizes and racers of its own.</summary>
public sealed class RaceLevelController : BaseEventController
{
    private RaceFieldInfo field_ = new();

    public override string FeatureUri => FEATURE_URI.MINIRACE;
    public override string GetFeatureName() => "minirace-level";
    protected override bool IsTeamFeature => true;

    /// <summary>When a computer player comes further, in seconds since 1970; 0 for never.</summary>
    public long MovesAt => field_.movesAt;

    protected override void HandlePlayerDetailInfo(JSONNode players) => field_ = Records.Read<RaceFieldInfo>(players);

    // The event shows them.
    protected override void RefreshView() { }

    public RaceEventInfo Read(string levelKey) => new(levelKey, GetFeatureConfigForId(levelKey), GetFeatureInfo(levelKey), field_.bots);
    public bool IsOver(string levelKey) => GetFeatureInfo(levelKey).Expiry <= VantorController.SecondsNow;
}
