using Vantor;

namespace Duzu;

/// <summary>What the lobby and links ask of the race.</summary>
public interface IRaceEventHandler
{
    /// <summary>Whether the player takes part, and there is still something to win.</summary>
    bool IsRaceEventActive();
    void QueueForRaceEventPopupShow();
    /// <summary>How much of the way lies behind the player, and how long it is; null between two races.</summary>
    EventMileStoneMetaForView? GetCurrentMilestoneMeta();
    /// <summary>The player's place, from 1; 0 between two races.</summary>
    int GetSelfRank();
}

/// <summary>The way to the race for the lobby and for links.</summary>
public sealed class RaceEventService : FeatureService<RaceEventService, IRaceEventHandler>
{
    private RaceEventService() : base(FEATURE_URI.MINIRACE) { }

    public void ShowRaceEventPopupIfEligible() => Tell(race => race.QueueForRaceEventPopupShow());
    public bool CanShowRaceEventPopup() => Ask(race => race.IsRaceEventActive());
    public EventMileStoneMetaForView? GetCurrentMilestoneMeta() => Ask(race => race.GetCurrentMilestoneMeta());
    public int GetSelfRank() => Ask(race => race.GetSelfRank());

    /// <summary>Shows the race as soon as it can, as a link has led here.</summary>
    public void HandleDeepLink() =>
        ActionController.Instance.RunActionOnCondition(ActionShowRaceEventPopup.Create(),
            () => SceneController.Instance.IsInLobby() && CanShowRaceEventPopup());
}

public sealed class ActionShowRaceEventPopup : LobbyAction
{
    public static ActionShowRaceEventPopup Create() => new();

    protected override void Start(LobbyComponent lobby, LobbyHudComponent hud) => RaceEventService.Instance.ShowRaceEventPopupIfEligible();
}
