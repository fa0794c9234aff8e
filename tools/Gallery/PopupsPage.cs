using System.Numerics;
using Vantor;

namespace Gallery;

/// <summary>Messages of different importance: all at once, out of the queue at once, and out of the queue one by one. Escape closes the top one.</summary>
internal sealed class PopupsPage : Component
{
    private static readonly (string Name, int Score)[] messages_ = [("Five", 5), ("Nine", 9), ("Seven", 7)];

    [Bound] private Picture preview = null!;
    [Bound] private Cube die = null!;
    private int thrown_;

    // The page brings the popups' scene, and waits for no other.
    protected override void OnStarted() => SceneController.Instance.UnloadCurrentScene();

    protected override void OnFrame()
    {
        die.Rotation += new Vector3(0, 60, 30) * Clock.Delta;
        if (preview.Image != null || PopupPool.instance?.GetRenderCamera() is not { Object.IsActive: false } camera) return;
        camera.Pictured += picture => preview.Image = picture;
        PopupPool.instance.SetupRenderCamera(die.Frame.Position);
    }

    private void OnConfetti() => ActionShowUIConfetti.Create(new() { Direction = (ConfettiDirection)(thrown_++ % 3 + 1) }).RunAction();

    protected override void OnEnabled() => Stage.Pointers.Back += PopupController.Instance.TryClosingActivePopup;
    protected override void OnDisabled() => Stage.Pointers.Back -= PopupController.Instance.TryClosingActivePopup;

    private void OnStack() => Show(false);
    private void OnQueue() => Queue(0);
    private void OnOneByOne() => Queue(1);

    private static void Queue(int most)
    {
        var popups = PopupController.Instance;
        UserController.GetCurrentUser()!.MaxPopUpPerLobbyVisit = most;
        // As the lobby does: first all wait, then they come.
        popups.AutoQueueShowDone = false;
        Show(true);
        popups.AutoQueueShowDone = true;
        popups.StartQueuedLobbyPopUpShow(false);
    }

    private static void Show(bool queued)
    {
        foreach (var (name, score) in messages_)
        {
            var message = ActionShowGenericPopup.Create(name, $"Importance {score}", showClose: true, isToken: false);
            message.UpdatePopUpProps(name, (int)QueueShowPriority.LOW, score, queued);
            message.RunAction();
        }
    }
}
