/*
 * Lists the controller's reasons as rows and reports the chosen one when the popup closes.
 * Selecting a row enables the submit button; submit, skip and back all go through Leave, which
 * stores the answer and hides the popup. OnPopupDisable then hands the answer to FinishExit, so
 * the exit also goes on when something else hides the popup.
 */
namespace Duzu;

/// <summary>A few reasons to choose from, and a way out without any. Whoever is asked has confirmed leaving: they go however the question closes.</summary>
public sealed class GameExitSurvey : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private SceneObject optionsContent = null!;
    [Bound] private GameExitSurveyOption Option = null!;
    [Bound] private Button submitButton = null!;

    private readonly List<GameExitSurveyOption> _rows = [];
    /// <summary>
    /// _selected follows the rows, while _answer is filled by Leave alone. If the controller hides
    /// the popup at the countdown, a reason that was selected but not submitted is therefore passed
    /// on as empty.
    /// </summary>
    private string _selected = "", _answer = "";

    private static GameExitSurveyController Survey => GameExitSurveyController.Instance;

    public void OnPopupEnable()
    {
        foreach (var row in _rows) row.Object.Destroy();
        _rows.Clear();
        foreach (var id in Survey.OptionIds)
        {
            var row = Views.Copy(Option, optionsContent);
            row.Init(Survey.TokenOf(id), () => Select(id));
            _rows.Add(row);
        }
        _selected = _answer = "";
        RefreshSubmit();
    }

    private void RefreshSubmit() => submitButton.Interactable = _selected.Length > 0;

    private void Select(string id)
    {
        _selected = id;
        RefreshSubmit();
        Survey.LogButton("option_select", id);
    }

    private void OnSubmit() => Leave(_selected);
    private void OnSkip() => Leave("");

    private void Leave(string option)
    {
        SoundManager.Instance.PlayClickSound();
        _answer = option;
        Hide();
    }

    public void OnPopupDisable() => GameExitSurveyController.NullableInstance?.FinishExit(_answer);

    public override bool OnBack()
    {
        OnSkip();
        return true;
    }
}

public sealed class GameExitSurveyOption : Component
{
    [Bound] private Label label = null!;

    public void Init(string token, Action selected)
    {
        label.UpdateTokenAndRefresh(token);
        var toggle = GetComponent<Toggle>()!;
        // Done silently and before the handler is added, so building a row doesn't count as a
        // selection.
        toggle.SetSilently(false);
        toggle.Changed += on => { if (on) selected(); };
    }
}
