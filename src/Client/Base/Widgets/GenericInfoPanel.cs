/*
 * Shows a message by resolving its localisation tokens into two labels and switching the panel's
 * object on, until Hide switches it off.
 */
namespace Duzu;

public sealed record GenericInfoPanelViewData(TWLanguageLocalisedMsg Content, TWLanguageLocalisedMsg? Title = null);

/// <summary>A short explanation, with or without a title.</summary>
public sealed class GenericInfoPanel : Component
{
    [Bound] private SceneObject titleContainer = null!;
    [Bound] private Label infoTitle = null!;
    [Bound] private Label infoContent = null!;

    public void Show(GenericInfoPanelViewData viewData)
    {
        // Set on each call, so a title from an earlier message doesn't stay above one without.
        titleContainer.SetActive(viewData.Title != null);
        if (viewData.Title is { } title) infoTitle.UpdateTokenAndRefresh(title.Token, title.Args);
        infoContent.UpdateTokenAndRefresh(viewData.Content.Token, viewData.Content.Args);
        Object.SetActive(true);
    }

    public void Hide() => Object.SetActive(false);
}
