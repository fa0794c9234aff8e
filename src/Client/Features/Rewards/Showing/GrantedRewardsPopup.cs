using System.Collections;

namespace Duzu;

/// <summary>Words for what has been given.</summary>
/// <param name="Title">A text.</param>
/// <param name="Message">A text, with what stands in it.</param>
public sealed record AggregatedRewardFlowParams(string Title, string Message, Dictionary<string, string>? MessageToken = null);

/// <summary>
/// Shows all of a grant at once, with a few words, in place of card by card. It's the player's already, however this ends.
/// What was in chests, and to what things the pieces belong, is shown after it.
/// </summary>
public abstract class GrantedRewardsPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label Title = null!, Message = null!;
    [Bound] private RewardCards Cards = null!;
    [Bound] private Button CollectButton = null!;
    private Purse.Arrival? arrival_;

    /// <param name="popup">One of this kind.</param>
    /// <param name="words">What is said with it.</param>
    public static Func<DuzuRewards, IEnumerator> With(int popup, Func<AggregatedRewardFlowParams> words) => granted => Show(popup, granted, words());

    private static IEnumerator Show(int popup, DuzuRewards granted, AggregatedRewardFlowParams words)
    {
        if (PopupController.Instance.CreateAndGetPopup(popup) is not { } shown || !shown.GetComponent<GrantedRewardsPopup>()!.InitChildren(granted, words)) yield break;
        PopupController.Instance.ShowPopup(shown);
        yield return Wait.Until(() => !PopupController.Instance.IsPopupActive(shown));
        granted.IsSeen = true;
    }

    public bool InitChildren(DuzuRewards granted, AggregatedRewardFlowParams words)
    {
        arrival_ = granted.Arrival;
        Title.UpdateTokenAndRefresh(words.Title);
        Message.UpdateTokenAndRefresh(words.Message, words.MessageToken);
        return Cards.Show([.. from chest in granted.chests ?? [] where chest.Content != null select new TokkaraPassReward(TokkaraPassReward.RewardType.chest, chest.type, 1), .. granted.GetRewards()]);
    }

    public virtual void OnPopupEnable()
    {
        CollectButton.Interactable = true;
        Cards.Deal();
    }

    public void OnPopupDisable()
    {
        Cards.Show([]);
        arrival_ = null;
    }

    private async Task OnCollect()
    {
        SoundManager.Instance.PlayClickSound();
        CollectButton.Interactable = false;
        await Cards.Fly(arrival_);
        Hide();
    }
}

/// <summary>For what was bought.</summary>
public sealed class DuzuRewardsPopup : GrantedRewardsPopup
{
    public override void OnPopupEnable()
    {
        base.OnPopupEnable();
        SoundManager.Instance.PlaySound(SOUNDS.EVENT_REWARD_GRANT, SOUNDPOOL.COMMON);
        ActionShowUIConfetti.Create(new() { Direction = Vantor.ConfettiDirection.CORNERS }).RunAction();
    }
}

/// <summary>For a small thing by the way.</summary>
public sealed class GenericRewardPopup : GrantedRewardsPopup;

/// <summary>For what comes from elsewhere.</summary>
public sealed class GrantItemPopup : GrantedRewardsPopup;
