/*
 * Makes the action queue visible with steps that only take time. A button creates a step and runs
 * it; a queued step first leaves a chip among the waiting ones, shows its name while it runs, and
 * a timer then moves it to the done ones. Chips in the done row therefore tell the order in which
 * steps ended.
 */
namespace Gallery;

/// <summary>The action queue at work: what waits, what runs, and in which order it was done.</summary>
internal sealed class StepsPage : Component
{
    private const float StepLength = .8f;

    [Bound] private SceneObject Waiting = null!;
    [Bound] private SceneObject Done = null!;
    [Bound] private Label Running = null!;
    [Bound] private SceneObject Chip = null!;
    private int count_;

    /// <summary>A step that takes its time; a parent makes follow-ups when it starts.</summary>
    private sealed class Step(StepsPage page, string name, string kind) : AbstractAction
    {
        private SceneObject? chip_;

        public override string GetName() => name;
        public override bool IsQueueable() => kind != "now";
        /// <summary>
        /// Called only for steps that queue; a "now" step has no waiting chip, hence the null check
        /// in Start.
        /// </summary>
        public Step Wait()
        {
            chip_ = page.MakeChip(page.Waiting, name, kind);
            return this;
        }

        public override void Start()
        {
            chip_?.Destroy();
            if (kind == "now")
            {
                page.MakeChip(page.Done, name, kind);
                return;
            }
            page.Running.Text = name;
            // Set before the children are run. Parent "3" makes "3a" and "3b".
            SelfQueue = kind == "parent";
            if (SelfQueue)
                foreach (var part in "ab") new Step(page, name + part, "child").Wait().RunAction();
            // The name is also the key by which ForceStop cancels the timer.
            page.Schedule(name, End, StepLength);
        }

        private void End()
        {
            page.Running.Text = "–";
            page.MakeChip(page.Done, name, kind);
            // Comes last, so that the label and chip are settled before the queue learns of the
            // end.
            OnComplete();
        }

        public override void ForceStop()
        {
            page.Running.Text = "–";
            page.Cancel(name);
        }
    }

    private SceneObject MakeChip(SceneObject place, string name, string kind)
    {
        var chip = Chip.Copy(place);
        chip.SetActive(true);
        var label = chip.GetComponentInChildren<Label>(true)!;
        label.Text = name;
        chip.GetComponent<Graphic>()!.Color = kind switch
        {
            "parent" => new(0xFFE23E4E),
            "child" => new(0xFFFFCB3B),
            "now" => new(0xFF2FA360),
            _ => new(0xFF3783DE),
        };
        return chip;
    }

    private void OnAdd() => new Step(this, $"{++count_}", "step").Wait().RunAction();
    private void OnParent() => new Step(this, $"{++count_}", "parent").Wait().RunAction();
    private void OnNow() => new Step(this, $"{++count_}", "now").RunAction();

    private void OnStop()
    {
        // Stops the steps before clearing the chips, so no timer adds another; numbering then
        // starts again at 1.
        ActionController.Instance.StopAllActions(true);
        Utils.DeleteAllChildren(Waiting);
        Utils.DeleteAllChildren(Done);
        count_ = 0;
    }
}
