using static Duzu.TokkaraPassReward;

namespace Duzu;

/// <summary>The tokens of the popup's texts.</summary>
public sealed record UserRewardViewData(string HeaderTextToken, string DescTextToken, string ButtonTextToken);

/// <summary>Greets players who have come back, or have bought something elsewhere, and shows what they get.</summary>
public sealed class UserRewardsPopUp : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label HeaderText = null!, DescriptionText = null!;
    [Bound] private RewardCards RewardHolder = null!;
    [Bound] private Button CollectButton = null!;
    private Func<Button, RewardCards, Task> CollectButtonAction = static (_, _) => Task.CompletedTask;

    /// <summary>Shows the rewards, and returns the popup; null when there is nothing to show.</summary>
    /// <param name="inRewardData">One of each kind at most.</param>
    /// <param name="userRewardViewData">What is said with it.</param>
    /// <param name="inCollectButtonAction">Gets the button and the cards, and closes the popup.</param>
    public static SceneObject? Show(UserReward inRewardData, UserRewardViewData userRewardViewData, Func<Button, RewardCards, Task> inCollectButtonAction)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.USER_REWARD_POPUP) is not { } popup
            || !popup.GetComponent<UserRewardsPopUp>()!.SetUp(inRewardData, userRewardViewData, inCollectButtonAction))
            return null;
        PopupController.Instance.ShowPopup(popup);
        return popup;
    }

    public bool SetUp(UserReward inRewardData, UserRewardViewData userRewardViewData, Func<Button, RewardCards, Task> inCollectButtonAction)
    {
        CollectButtonAction = inCollectButtonAction;
        HeaderText.UpdateTokenAndRefresh(userRewardViewData.HeaderTextToken);
        DescriptionText.UpdateTokenAndRefresh(userRewardViewData.DescTextToken);
        CollectButton.Label!.UpdateTokenAndRefresh(userRewardViewData.ButtonTextToken);
        return RewardHolder.Show(Read(inRewardData));
    }

    private static IEnumerable<TokkaraPassReward> Read(UserReward reward) =>
    [
        .. Money((int)reward.Coin, (int)reward.Cash),
        .. from hearts in new[] { (int)reward.Hearts } where hearts > 0 select Counted("hearts", hearts),
        .. from thing in new[]
            {
                (RewardType.dice, reward.DiceId), (RewardType.frame, reward.FrameId), (RewardType.pawn, reward.PawnId),
                (RewardType.emojiPack, reward.EmojiPackId), (RewardType.board, reward.BoardId), (RewardType.chest, reward.ChestType),
            }
           where thing.Item2.Length > 0
           select new TokkaraPassReward(thing.Item1, thing.Item2, 1),
    ];

    public void OnPopupEnable()
    {
        CollectButton.Interactable = true;
        RewardHolder.Deal();
        SoundManager.Instance.PlaySound(SOUNDS.CONFITI, SOUNDPOOL.COMMON);
    }

    public void OnPopupDisable() => RewardHolder.Show([]);

    public override bool OnBack()
    {
        Log.Watch(CollectAndGo(CollectButton, OnCollect));
        return true;
    }

    private Task OnCollect()
    {
        SoundManager.Instance.PlayClickSound();
        return CollectButtonAction(CollectButton, RewardHolder);
    }
}
