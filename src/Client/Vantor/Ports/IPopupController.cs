using Duzu;
using Engine;

namespace Vantor.ExposedInterface;

/// <summary>How the live-ops library shows its popups: by the hash of their names.</summary>
public interface IPopupController
{
    bool ShowPopup(SceneObject? popup, bool backmostPopup, TrackingData? statOverride, Action? upDateAction, bool stopEntryAnimation);
    SceneObject? CreateAndGetPopup(int popupNameHash, bool ensureUnused);
    SceneObject? GetPopup(int popupNameHash, bool onlyIfActive);
    bool HidePopup(SceneObject? popup);
    bool IsPopupActive(SceneObject? popup);
}
