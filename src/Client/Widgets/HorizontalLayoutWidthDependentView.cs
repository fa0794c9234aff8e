namespace Duzu;

/// <summary>Gives other elements the width of its own, whenever that changes: lines and backgrounds of a row.</summary>
public class HorizontalLayoutWidthDependentView : Component
{
    [Bound(Optional = true)] public Frame[] Dependents { get; set; } = [];

    protected override void OnEnabled() => OnRectChanged();

    protected override void OnRectChanged()
    {
        foreach (var dependent in Dependents) dependent.Width = Frame.Width;
    }
}
