using System.Numerics;
using Engine;

namespace Duzu;

/// <summary>A newcomer's ladder in the store: its next step, those that follow, and the way to all of them.</summary>
public sealed class StarterLadderStoreCard : Component
{
    internal const string Id = "starter_ladder";
    private const float ClimbTime = .35f, TurnTime = .3f, StepWidth = 250, PriceWidth = 220;

    [Bound] private OfferClock Clock = null!;
    [Bound] private LadderCardPrefab Card = null!, Step = null!;
    [Bound] private SceneObject Later = null!, Invitation = null!;
    [Bound] private ScrollView Steps = null!;
    [Bound] private Button Previous = null!, Next = null!;
    private readonly List<LadderCardPrefab> steps_ = [];
    private int pointer_ = int.MaxValue;

    private static LadderSaleAbstract Ladder => LadderSaleFeatureController.Instance.Starter;

    protected override void OnFrame() => (Previous.Interactable, Next.Interactable) = (Steps.Offset.X > 1, Steps.Offset.X < Steps.Range.X - 1);

    private void OnOpen()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        LadderSalesPopup.Show(Ladder);
    }

    protected override void OnEnabled()
    {
        LadderSaleFeatureController.Instance.Changed += Refresh;
        Refresh();
    }

    protected override void OnDisabled()
    {
        if (LadderSaleFeatureController.NullableInstance is { } ladders) ladders.Changed -= Refresh;
    }

    private void Refresh()
    {
        // When nothing is left of it, the store has one section less.
        var ladder = Ladder;
        if (!ladder.CanShowLadder) return;
        Clock.Count(() => ladder.TellsItsEnd ? ladder.SecondsLeft : 0);
        Invitation.SetActive(!ladder.TellsItsEnd);
        var (place, from) = (Card.Frame.Position, steps_.Count > 0 ? steps_[0].Frame.Position : default);
        Card.Show(ladder, ladder.LadderProgressPointer);
        foreach (var step in steps_) step.Object.Destroy();
        steps_.Clear();
        for (var tier = ladder.LadderProgressPointer + 1; tier < ladder.Tiers.Count; tier++)
        {
            var step = Views.Copy(Step, Steps.Content!.Object);
            step.Frame.Width = PriceWidth + StepWidth * LadderSaleAbstract.RewardsOf(ladder.Tiers[tier]).Count();
            step.Show(ladder, tier);
            steps_.Add(step);
        }
        Later.SetActive(steps_.Count > 0);
        Steps.ScrollTo(Vector2.Zero);
        // What stood first among the others takes the place of the one that was taken.
        if (ladder.LadderProgressPointer == pointer_ + 1 && from != default)
        {
            Card.Frame.Position = from;
            Card.Frame.Move(place, ClimbTime).Ease(Ease.OutCubic).CompleteWhenStopped();
        }
        pointer_ = ladder.LadderProgressPointer;
    }

    private void OnPrevious() => Turn(-1);
    private void OnNext() => Turn(1);

    private void Turn(int by)
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        Steps.ScrollTo(Steps.Offset + new Vector2(by * Steps.Frame.Width / 2, 0), TurnTime, Ease.OutCubic);
    }
}

public static partial class StoreSections
{
    public static readonly StoreSection StarterLadder = new()
    {
        Name = StarterLadderStoreCard.Id, Tab = StoreTab.Coins, Order = -3, View = "Widgets/StarterLadderStoreCard", Height = 462, IsAtTheTable = true,
        IsThere = () => LadderSaleFeatureController.Instance.Starter.CanShowLadder,
    };
}
