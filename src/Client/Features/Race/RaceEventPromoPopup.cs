using System.Text.RegularExpressions;

namespace Duzu;

/// <summary>Invites to a race: how far it goes, and what the first ones win. It begins when the player says so.</summary>
public sealed partial class RaceEventPromoPopup : PopupBase, IPopupEnable
{
    [Bound] private Label titleText = null!, descText = null!, levelText = null!;
    [Bound] private ScheduleTimerUI timerUI = null!;
    [Bound] private RacePrizeView[] Prizes = null!;
    [Bound] private Button startButton = null!;

    private static RaceLevelController Race => RaceLevelController.Instance;

    public void OnPopupEnable()
    {
        var race = Race.Event;
        TW.StatsController.CountV2("popup", 1, "open", "race_event", "promo");
        Race.OnIntroShown();
        titleText.UpdateTokenAndRefresh(Race.Assets.TitleToken);
        levelText.UpdateTokenAndRefresh("PROMO_RACE_TEXT_TOKENS", Race.LevelArgs);
        descText.UpdateTokenAndRefresh(Race.Assets.InvitationToken, ("NUM", $"{race.target}"));
        // Where the text has a picture, it's that of what is collected.
        if (Race.Assets.ArtOf("collectibleTemplate") is { } collectible) descText.Text = Sprite.Replace(descText.Text, $"<sprite name=\"{collectible}\">");
        for (var i = 0; i < Prizes.Length; i++) Prizes[i].Show(i + 1, race.rankRewardList.ElementAtOrDefault(i));
        startButton.Interactable = true;
        timerUI.UpdateSchedule(RaceEventController.Instance.GetStateModel(), Hide);
    }

    [GeneratedRegex("<sprite[^>]*>")] private static partial Regex Sprite { get; }

    private Task OnStartBtnClicked(Button button)
    {
        SoundManager.Instance.PlayClickSound();
        return Race.OnStartRaceButtonClicked(button);
    }

    private void OnInfoPressed() => RaceLevelController.SpawnRaceEventInfoPopup();
}

/// <summary>A cup of the race, and the rewards that come with it.</summary>
public sealed class RacePrizeView : Component
{
    [Bound] private Picture Trophy = null!;
    [Bound] private GenericRewardIconCard Card = null!;
    private IReadOnlyList<TokkaraPassReward> rewards_ = [];

    public void Show(int rank, JSONNode? reward)
    {
        rewards_ = [.. TokkaraPassReward.DeserializeBulk(reward ?? JSONNode.None)];
        Object.SetActive(rewards_.Count > 0);
        if (rewards_.Count == 0) return;
        Trophy.Art = $"Art/race-trophy-{rank}";
        Trophy.Image = RaceLevelController.Instance.Assets.GetTrophy(rank);
        // The last of them is the greatest.
        Card.SetReward(rewards_[^1]);
    }

    private void OnPressed() => RewardPreviewHandler.TryShowPreviewSequence(rewards_, rewards_.Count - 1);
}
