/*
 * Changes a tree of objects at random, also from within the hooks those changes set off, and
 * checks that each hook comes in its proper turn. Change makes one random change; the hooks of
 * Meddler check their order and may call Change again. Random source, depth and list of objects
 * are static, because nested calls share them. The test runs this for up to a thousand seeds, each
 * on a new stage, and stops after a seed with faults.
 */
using System.Numerics;

namespace Engine.Tests;

/// <summary>Hooks that change the tree they are called from: whatever they do, each comes when it should, and only then.</summary>
public sealed class HookTests
{
    private static Random random_ = new(0);
    private static int depth_;
    private static readonly List<SceneObject> all_ = [];
    /// <summary>
    /// Four nested objects that Change copies as a whole.
    /// </summary>
    private static readonly SceneObject family_ =
        Views.Read("<object component='Meddler'><object component='Meddler'><object component='Meddler'/></object><object component='Meddler'/></object>");

    private class Meddler : Component
    {
        private bool created_, started_, destroyed_;
        public bool IsOn;

        /// <summary>
        /// One call in six makes a further change, nested at most four deep, so that the recursion
        /// ends.
        /// </summary>
        private static void Meddle()
        {
            if (depth_ == 4 || random_.Next(6) > 0) return;
            depth_++;
            Change();
            depth_--;
        }

        /// <summary>
        /// A wrong order is thrown as an exception, which reaches the test through Log.Failure. The
        /// conditions passed in set their flags as they are evaluated, so a nested change already
        /// meets the new state.
        /// </summary>
        private static void Check(bool isRight, string hook)
        {
            if (!isRight) throw new InvalidOperationException($"{hook} came at the wrong time");
            Meddle();
        }

        protected override void OnCreated() => Check(!created_ && (created_ = true), "created");
        protected override void OnEnabled() => Check(created_ && !IsOn && (IsOn = true), "enabled");
        protected override void OnStarted() => Check(IsOn && !started_ && (started_ = true), "started");
        protected override void OnFrame() => Check(IsOn && started_, "frame");
        protected override void OnRectChanged() => Check(IsOn, "resized");
        /// <summary>
        /// The assignment yields false, so the negation is true: the check fails only if the
        /// component was off already.
        /// </summary>
        protected override void OnDisabled() => Check(IsOn && !(IsOn = false), "disabled");
        protected override void OnDestroyed() => Check(created_ && !IsOn && !destroyed_ && (destroyed_ = true), "destroyed");
    }

    private static void Change()
    {
        all_.RemoveAll(o => o.IsDestroyed);
        // Below eight objects both stay null, which leads to case 0 and lets the tree grow first.
        var (item, other) = all_.Count < 8 ? (null, null) : (all_[random_.Next(all_.Count)], all_[random_.Next(all_.Count)]);
        switch (item == null || other == null ? 0 : random_.Next(11))
        {
            case 0:
                all_.Add(new SceneObject("item", other));
                // Hooks may run while the object is being made, and one of them may have destroyed
                // it.
                if (!all_[^1].IsDestroyed) all_[^1].AddComponent<Meddler>();
                break;
            case 1 or 2 or 3: item!.SetActive(!item.ActiveSelf); break;
            // An object can't be put beneath itself or its own descendants, as the tree would
            // become a loop.
            case 4 or 5: if (!other!.IsWithin(item!)) item!.SetParent(other); break;
            case 6: item!.MoveTo(Stage.Current.Scenes.Active); break;
            case 7: item!.DestroyNow(); break;
            // A copy adds four objects at once, so copying pauses from 60 on.
            case 8: if (all_.Count < 60) all_.AddRange(family_.Copy(other).Descendants()); break;
            case 9: item!.Frame.Size = new Vector2(random_.Next(500)); break;
            case 10:
                if (item!.GetComponent<Meddler>() is { } component)
                {
                    if (random_.Next(2) == 0) component.DestroyNow(); else component.Enabled = !component.Enabled;
                }
                break;
        }
    }

    [Fact]
    public void Hooks_come_in_turn_whatever_they_do_to_the_tree()
    {
        var faults = new List<Exception>();
        Log.Failure += faults.Add;
        try
        {
            for (var seed = 0; seed < 1000 && faults.Count == 0; seed++)
            {
                // A fixed seed makes a failing run repeatable.
                random_ = new(seed);
                all_.Clear();
                using var stage = new Stage();
                for (var i = 0; i < 150; i++)
                {
                    Change();
                    // The tree changes three times per step, so hooks also meet changes that have
                    // piled up between frames.
                    if (i % 3 == 0) stage.Step(.02);
                    foreach (var item in stage.Scenes.Active.Roots.SelectMany(r => r.Descendants()))
                    {
                        // An object is active if it is switched on itself and its parent, if it
                        // has one, is active.
                        Assert.Equal(item.ActiveSelf && item.Parent?.IsActive != false, item.IsActive);
                        foreach (var component in item.GetComponents<Meddler>())
                            Assert.Equal((item.IsActive && component.Enabled, component.IsRunning), (component.IsRunning, component.IsOn));
                    }
                }
            }
        }
        finally { Log.Failure -= faults.Add; }
        Assert.Empty(faults);
    }
}
