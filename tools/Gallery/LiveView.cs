namespace Gallery;

/// <summary>Shows a view in the window, and again whenever its files change. Escape goes back to the index.</summary>
internal sealed class LiveView : Component
{
    private string name_ = "";
    private SceneObject? view_;
    private Label? error_;
    private DateTime seen_;

    public void Show(string name)
    {
        name_ = name;
        Frame.Stretch();
        // Added before the view, whose own way back is then asked first.
        Stage.Pointers.Back += Back;
        Reload();
        Schedule(Look, .5f, .5f);
    }

    private bool Back()
    {
        if (name_ == "Gallery/Index") Application.Quit();
        name_ = "Gallery/Index";
        Reload();
        return true;
    }

    public void Open(string name)
    {
        name_ = name;
        Reload();
    }

    private void Look()
    {
        if (Sources.Newest > seen_) Reload();
    }

    private void Reload()
    {
        seen_ = Sources.Newest;
        Sources.ReadAgain();
        Views.Forget();
        Art.Clear();
        view_?.DestroyNow();
        error_?.Object.DestroyNow();
        (view_, error_) = (null, null);
        try { view_ = Samples.Show(name_, Object); }
        catch (Exception exception)
        {
            Log.Exception(exception);
            error_ = new SceneObject("Error", Object).AddComponent<Label>();
            error_.Frame.Stretch(48, 48, 48, 48);
            error_.IsRich = false;
            error_.Text = exception is FileNotFoundException ? exception.Message : exception.ToString();
        }
    }
}
