using System.Collections;

namespace Duzu;

/// <summary>Plays a celebration over its object, with a title of its own if there is one, and clears it away.</summary>
public sealed class GratificationHandler : Component
{
    private const float WithoutMotion = 3;

    private SceneObject? _activeGratificationObject, _activeTitleObject;

    /// <summary>Plays a celebration, and ends when it has been seen. Another celebration takes its place at once.</summary>
    /// <param name="celebration">The celebration's view. It lasts as long as what its animator plays first.</param>
    /// <param name="title">A view at the upper edge.</param>
    /// <param name="container">What it fills; this object when it's null.</param>
    public IEnumerator PlayGratification(string celebration, string title = "", SceneObject? container = null)
    {
        Clear();
        container ??= Object;
        var seconds = WithoutMotion;
        if (celebration.Length > 0)
        {
            _activeGratificationObject = Views.Create(celebration, container);
            if (_activeGratificationObject.GetComponent<Animator>() is { } animator) seconds = animator.Length;
        }
        if (title.Length > 0) _activeTitleObject = Views.Create(title, container);
        yield return Wait.Seconds(seconds);
        Clear();
    }

    public void Clear()
    {
        _activeGratificationObject?.Destroy();
        _activeTitleObject?.Destroy();
        _activeGratificationObject = _activeTitleObject = null;
    }
}
