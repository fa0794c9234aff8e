namespace Duzu;

/// <summary>How to come further, and who the others are.</summary>
public sealed class RaceEventInfoPopup : PopupBase, IPopupEnable
{
    [Bound] private Label[] Rules = null!;

    public void OnPopupEnable()
    {
        TW.StatsController.CountV2("popup", 1, "open", "race_event", "info");
        var race = RaceEventController.Instance.Event;
        (string Token, int Number)[] rules = [(RaceEventController.Instance.Assets.TaskToken, race.rules.home), ("COLLECTABLE_TEXT_TOKENS", race.rules.win), ("TROPHY_TEXT_TOKENS", race.HighestRewardRank), ("RACE_RULE_COMPUTER", 0)];
        foreach (var (i, (token, number)) in rules.Index()) Rules[i].UpdateTokenAndRefresh(token, new Dictionary<string, string> { ["NUM"] = $"{number}" });
    }
}
