using System.Numerics;

namespace Duzu;

public readonly record struct CoinsRewardInfo(int reward);
public readonly record struct CashRewardInfo(int reward);
public readonly record struct AlbumPackRewardInfo(string packId, int count);

/// <summary>A thing to own, a loan or a privilege.</summary>
public readonly record struct InventoryAssetInfo(TokkaraPassReward Reward)
{
    public string AssetType => $"{Reward.type}";
    public string AssetId => Reward.GetId();
}

/// <param name="packName">The item that the pieces belong to: "dice_17".</param>
/// <param name="assetType">The item's kind.</param>
/// <param name="fragmentCount">The number of pieces.</param>
/// <param name="showVfx">Whether the pieces are the chest's bonus item.</param>
public readonly record struct FragmentRewardInfo(string packName, string assetType, int fragmentCount, bool showVfx);

/// <summary>A card for one kind of rewards in chests. The same card is filled anew for each reward.</summary>
public abstract class RewardCard<T> : Component
{
    private const float UntilSound = .1f, UntilCounting = .7f, CountingTime = 1;

    [Bound] protected GenericRewardIconCard Face = null!;

    /// <param name="startPos">The place that the card comes from, relative to its own.</param>
    /// <param name="finalPos">The place where it stays.</param>
    /// <param name="rewardInfo">What it shows.</param>
    /// <param name="chestRewardPopup">Where it's shown.</param>
    /// <param name="onComplete">Called when the card has arrived.</param>
    public void ShowCard(Vector2 startPos, Vector2 finalPos, T rewardInfo, ChestRewardPopup chestRewardPopup, Action? onComplete)
    {
        Object.SetActive(true);
        SetupRewardCardUI(chestRewardPopup, rewardInfo);
        GetComponent<RewardCardAnimation>()!.AnimateCard(startPos, finalPos, onComplete);
        Schedule(PlayCardShowSound, UntilSound);
    }

    /// <summary>Whether the reward is celebrated.</summary>
    public virtual bool IsSpecial => false;

    public virtual void HideCard()
    {
        CancelAll();
        Object.SetActive(false);
    }

    protected abstract void SetupRewardCardUI(ChestRewardPopup chestRewardPopup, T rewardInfo);
    protected virtual string GetCardShowSound() => SOUNDS.DUZU_CARD_FROM_CHEST;

    private void PlayCardShowSound()
    {
        if (GetCardShowSound() is { Length: > 0 } sound) SoundManager.Instance.PlaySound(sound, SOUNDPOOL.COMMON);
    }

    /// <summary>Counts up from the balance before the reward. The balance on the screen may still contain what the chest has cost.</summary>
    protected static void CountUp(Label balance, string sprite, long shown, long owned, int won)
    {
        var before = Math.Min(shown, owned - won);
        void Write(double owned) => balance.Text = $"<sprite name=\"{sprite}\"> {Utils.GetLocaleNumber((long)owned)}";
        Tweens.Kill(balance);
        Write(before);
        Tween.Number(before, before + won, CountingTime, owned => Write(owned)).Delay(UntilCounting)
            .OnStart(static () => SoundManager.Instance.PlaySound(SOUNDS.DUZU_PROGRESS_TONE_NEW_LOOP, SOUNDPOOL.COMMON)).Target(balance);
    }
}

public sealed class CoinsRewardCard : RewardCard<CoinsRewardInfo>
{
    [Bound] private Label yourCoinsText_ = null!;

    protected override void SetupRewardCardUI(ChestRewardPopup chestRewardPopup, CoinsRewardInfo rewardInfo)
    {
        Face.SetReward(new(TokkaraPassReward.RewardType.coins, rewardInfo.reward));
        CountUp(yourCoinsText_, "coin", UserController.GetCurrentUser()!.Coins, UserController.Instance.Purse.Owned.Coins, rewardInfo.reward);
    }
}

public sealed class CashRewardCard : RewardCard<CashRewardInfo>
{
    [Bound] private Label yourCashText_ = null!;

    protected override void SetupRewardCardUI(ChestRewardPopup chestRewardPopup, CashRewardInfo rewardInfo)
    {
        Face.SetReward(new(TokkaraPassReward.RewardType.cash, rewardInfo.reward));
        CountUp(yourCashText_, "cash", UserController.GetCurrentUser()!.Cash, UserController.Instance.Purse.Owned.Cash, rewardInfo.reward);
    }
}

/// <summary>The card for an item, a loan or a privilege.</summary>
public sealed class InventoryAssetChestRewardCard : RewardCard<InventoryAssetInfo>
{
    [Bound] private GrantNote About = null!;

    protected override void SetupRewardCardUI(ChestRewardPopup chestRewardPopup, InventoryAssetInfo rewardInfo)
    {
        Face.SetReward(rewardInfo.Reward);
        About.Show(rewardInfo.Reward);
    }

    public override bool IsSpecial => true;
    protected override string GetCardShowSound() => SOUNDS.DUZU_PROGRESS_TONE_NEW_LOOP;
}

/// <summary>The card for a pack of stickers, which opens when the chest has closed.</summary>
public sealed class AlbumPackRewardCard : RewardCard<AlbumPackRewardInfo>
{
    protected override void SetupRewardCardUI(ChestRewardPopup chestRewardPopup, AlbumPackRewardInfo rewardInfo) =>
        Face.SetReward(new(TokkaraPassReward.RewardType.albumCardPack, rewardInfo.packId, rewardInfo.count));
}
