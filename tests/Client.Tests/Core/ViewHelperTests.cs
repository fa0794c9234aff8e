/*
 * Covers small view helpers on a stepped stage: spinners, the wave animation, the tracker that
 * limits how often things are shown, the pool of short animations and the price view. Views are
 * read from inline markup and moved into the active scene, and a frame is stepped before they are
 * used.
 */
namespace Duzu.Tests;

public sealed class ViewHelperTests : ClientWorld
{
    [Fact]
    public void A_spinner_blocks_its_control_until_the_first_hide()
    {
        var button = Views.Read("""<button text="Buy" w="400"/>""");
        button.MoveTo(stage.Scenes.Active);
        stage.Step(0);
        Utils.ShowSpinner(button);
        // The second call must not add a second spinner, nor leave the control blocked when the
        // shared one goes.
        Utils.ShowSpinner(button, 2, 1);
        var control = button.GetComponent<Control>()!;
        Assert.Single(button.Children, c => c.Name == "ActivitySpinner" && c.IsActive);
        Assert.False(control.Interactable);
        stage.Advance(2.1);
        Assert.DoesNotContain(button.Children, c => c.Name == "ActivitySpinner" && c.IsActive);
        Assert.True(control.Interactable);
    }

    [Fact]
    public void A_wave_swings_less_and_less_and_ends_where_it_began()
    {
        var part = new SceneObject("Part");
        part.Frame.LocalPosition = new(100, 0);
        Utils.AnimateWaveX(part);
        var (least, most) = (100f, 100f);
        // 70 frames of a sixtieth are about 1.17 seconds, enough for the wave to come to rest.
        for (var i = 0; i < 70; i++)
        {
            stage.Step(1 / 60.0);
            (least, most) = (Math.Min(least, part.Frame.LocalPosition.X), Math.Max(most, part.Frame.LocalPosition.X));
        }
        // The swing to the right reaches almost 20, and the one to the left stays below 16.4, so
        // it is dying down.
        Assert.InRange(most, 119, 120);
        Assert.InRange(least, 83.6f, 85);
        Assert.Equal(100, part.Frame.LocalPosition.X, .01f);
    }

    [Fact]
    public void Things_are_shown_once_a_week_a_session_or_a_game()
    {
        DuzuCache.Pid = "42";
        var tracker = new EventTracker();
        // Asks for each condition by itself, in the order of the enum: week, session, game.
        bool[] Conditions() => [.. Enum.GetValues<EventCondition>()
            .Select(c => tracker.LastEventPasssCondition("tip", new Dictionary<EventCondition, bool> { [c] = true }))];
        Assert.Equal([false, false, false], Conditions());
        tracker.TrackEvent("tip", true);
        tracker.OnNewGame();
        // A new game clears the last condition and leaves the other two.
        Assert.Equal([true, true, false], Conditions());
        // Somebody else signs in on the same machine.
        DuzuCache.Pid = "43";
        tracker.OnNewSesssion();
        Assert.Equal([false, false, false], Conditions());
        DuzuCache.Pid = "42";
        // A new tracker remembers nothing of the session, but the week's entry was kept for player
        // 42 outside it.
        tracker = new EventTracker();
        stage.Step(6.9 * 86400);
        Assert.Equal([true, false, false], Conditions());
        // 6.9 and .2 days make 7.1, just over the week.
        stage.Step(.2 * 86400);
        Assert.Equal([false, false, false], Conditions());
        // With no condition to fail, even a tracked event passes.
        Assert.True(tracker.LastEventPasssCondition("tip", new Dictionary<EventCondition, bool>()));
    }

    /// <summary>
    /// IsFree stands for an animation that is over: the test sets it, and Reset takes it back for
    /// the next use.
    /// </summary>
    private sealed class Sparkle : Component, IPoolableObject
    {
        public bool IsFree;
        public void Reset() => IsFree = false;
        public bool CanReuse() => IsFree;
        public SceneObject GetSceneObject => Object;
    }

    /// <summary>
    /// Gives the same small template for any type, so the pool can be tested without real prefabs.
    /// </summary>
    private sealed class Templates : ScenePrefabManager
    {
        protected override SceneObject GetPrefabByType(SpawnablePrefabType type) => Views.Read("<object component='Sparkle'/>");
    }

    [Fact]
    public void Short_animations_are_used_again_when_over()
    {
        var pool = new SceneObject("Pool").AddComponent<Templates>();
        var first = pool.GetFromPool<Sparkle>(SpawnablePrefabType.NormalXp, new(1, 2));
        var second = pool.GetFromPool<Sparkle>(SpawnablePrefabType.NormalXp, default);
        Assert.NotSame(first, second);
        first.IsFree = true;
        // A reused object must also move to the place that is asked for now.
        Assert.Same(first, pool.GetFromPool<Sparkle>(SpawnablePrefabType.NormalXp, new(5, 6)));
        Assert.Equal(new(5, 6), first.Frame.Position);
    }

    [Theory]
    [InlineData(PurchaseType.COINS, 2500, "2,500", true)]
    [InlineData(PurchaseType.MONEY, 0, "$1.99", false)]
    public void A_price_shows_its_currency(PurchaseType type, int amount, string text, bool icon)
    {
        var view = Views.Read("""<row component="CashCost"><picture id="Icon" w="40" h="40"/><text id="Cost"/></row>""");
        view.MoveTo(stage.Scenes.Active);
        stage.Step(0);
        // Coins show the amount with their icon. Money ignores the amount, takes the second of the
        // package prices and hides the icon.
        view.GetComponent<CashCost>()!.SetPurchaseInfo(new() { purchaseWithNew = type, amount = amount, packagePrices = ["159", "1.99"] });
        Assert.Equal((text, icon), (view.GetComponentInChildren<Label>()!.Text, view.Find("Icon")!.IsActive));
    }
}
