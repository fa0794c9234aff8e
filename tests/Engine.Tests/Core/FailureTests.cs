/*
 * Makes one component throw in a chosen hook and checks that the component beneath it still gets
 * its drag and its picture, and that the failure is reported once. The faulty object is a child
 * lying on top of a larger red one, so that touches and drawing meet it on their way. Failures
 * arrive through the static Log.Failure event, which the fixture follows from its constructor
 * until Dispose.
 */
using System.Numerics;
using SkiaSharp;

namespace Engine.Tests;

/// <summary>Whatever one part does wrong, the others go on, and somebody is told.</summary>
public sealed class FailureTests : IDisposable
{
    private readonly Stage stage_ = new(1280);
    private readonly List<string> failures_ = [];

    public FailureTests() => Log.Failure += Note;
    private void Note(Exception exception) => failures_.Add(exception.Message);

    public void Dispose()
    {
        Log.Failure -= Note;
        stage_.Dispose();
    }

    private sealed class Faulty : Graphic, IDraggable
    {
        public string Fault { get; set; } = "";
        /// <summary>
        /// Throws if this is the chosen fault and otherwise hands back the value, so that one class
        /// serves all cases.
        /// </summary>
        private T Say<T>(string what, T value) => Fault == what ? throw new InvalidOperationException(what) : value;

        protected override float Overflow => Say("overflow", 0f);
        protected override bool Covers(Vector2 local) => Say("covers", true);
        protected override void Draw(SKCanvas canvas, SKRect rect, float opacity) => Say("draw", 0);
        public bool AcceptsDrag(Vector2 direction) => Say("drag", false);
        public void OnDragBegin(Touch touch) { }
        public void OnDrag(Touch touch) { }
        public void OnDragEnd(Touch touch) { }
        protected override void OnFrame()
        {
            // This fault isn't thrown here: it is a step begun within a step, which the stage
            // itself must refuse.
            if (Fault == "step") Stage.Step(.01);
        }
    }

    /// <summary>
    /// It counts the drags that get past the faulty child, which declines them even when it works.
    /// </summary>
    private sealed class Below : Component, IDraggable
    {
        public int Drags { get; private set; }
        public void OnDragBegin(Touch touch) => Drags++;
        public void OnDrag(Touch touch) { }
        public void OnDragEnd(Touch touch) { }
    }

    [Theory]
    [InlineData("overflow"), InlineData("covers"), InlineData("draw"), InlineData("drag"), InlineData("step")]
    public void One_that_fails_keeps_nobody_else_from_work(string fault)
    {
        var below = new SceneObject("below").AddComponent<Below>();
        below.Object.AddComponent<Shape>().Color = SKColors.Red;
        below.Frame.Size = new(600);
        var faulty = new SceneObject("faulty", below.Object).AddComponent<Faulty>();
        (faulty.Fault, faulty.Frame.Size) = (fault, new(300));

        stage_.Inputs.Down(default);
        stage_.Step(.01);
        stage_.Inputs.Move(new(100, 0));
        // The fault can recur in each of these steps, and still a single report is expected.
        for (var i = 0; i < 20; i++) stage_.Step(.01);
        stage_.Redraw();
        using var pixels = stage_.Renderer.Draw(100, 100).Surface.PeekPixels();

        Assert.Equal(1, below.Drags);
        // The middle of the picture, where both objects lie. The faulty one paints nothing, so the
        // red must come through.
        Assert.Equal(SKColors.Red, pixels.GetPixelColor(50, 50));
        Assert.Equal((1, 1), (failures_.Count, Log.Failures));
    }
}
