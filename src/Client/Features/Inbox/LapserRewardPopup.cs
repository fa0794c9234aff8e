/*
 * Shows the gifts of a welcome-back letter by itself in the lobby and lets the player take them.
 * The popup and LapserRewardAutoShow both look the letter up anew through Letter, so it can be
 * gone between two steps. DuzuCache.LapserLetter holds the id of the last one shown.
 */
namespace Duzu;

/// <summary>Welcomes whoever has been away for days, with what lies in the inbox for them. Whoever closes it finds it there.</summary>
public sealed class LapserRewardPopup : PopupBase, IPopupEnable
{
    [Bound] private SceneObject Rewards = null!;
    [Bound] private GenericRewardIconCard Reward = null!;
    [Bound] private Button ClaimBtn = null!;

    /// <summary>Null when nothing waits.</summary>
    internal static InboxLetter? Letter => InboxController.Instance.Letters.Find(letter => letter.title == "LETTER_BACK_TITLE" && letter.gift.Exists);

    public void OnPopupEnable()
    {
        // Reward is the template for the copies below, so it's spared. The array is taken first
        // because destroying may change the children being walked.
        foreach (var old in Rewards.Children.Where(child => child != Reward.Object).ToArray()) old.Destroy();
        if (Letter is not { } letter) return;
        TW.StatsController.CountV2("popup", 1, "lapser_reward", "show");
        foreach (var reward in TokkaraPassReward.DeserializeBulk(letter.gift)) Views.Copy(Reward, Rewards).SetReward(reward);
    }

    private async Task OnCollect()
    {
        if (Letter is { } letter) await InboxController.Instance.TakeGifts(ClaimBtn, letter.id);
        Hide();
    }
}

/// <summary>Each time shows itself once.</summary>
public sealed class LapserRewardAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.USER_REWARD_POPUP;
    public int GetPriority() => 480;
    public bool IsEarned => true;
    public bool ComesFirst => true;
    /// <summary>
    /// Without a letter the id is null and the comparison false. Once letter 7 was shown, 7 doesn't
    /// pass again, but 8 does.
    /// </summary>
    public bool CanShow() => LapserRewardPopup.Letter?.id > DuzuCache.LapserLetter;
    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);

    public void OnShowComplete(bool shown)
    {
        // Only a popup that came up counts; otherwise the letter stays due.
        if (shown && LapserRewardPopup.Letter is { } letter) DuzuCache.LapserLetter = letter.id;
    }
}

public static partial class DuzuCache
{
    internal static int LapserLetter { get => lapserLetter_.Value; set => lapserLetter_.Value = value; }
    private static readonly CacheValue<int> lapserLetter_ = Number(PerPlayer("tw:t:lapserLetter"));
}
