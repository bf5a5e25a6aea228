namespace Vantry.Game;

public sealed class UISubViewComponent(TemplateComponent templates) : ViewComponent<UISubViewLogic>(templates)
{
    private const int c_Priority = 40;

    public int OpenUISubView(UISubViewId id, object? userData = null)
    {
        string path = AssetUtility.GetUISubViewAssetPath(id.ToString());
        return Open(path, path, c_Priority, userData, static node => node as UISubViewLogic);
    }

    /// <summary>The open panel with this serial id; null if there is none.</summary>
    public UISubViewLogic? GetUISubView(int serialId) => Get(serialId);

    public bool HasUISubView(int serialId) => Get(serialId) != null;

    public bool HasUISubView(UISubViewId id) => Has(AssetUtility.GetUISubViewAssetPath(id.ToString()));

    public bool IsLoadingUISubView(int serialId) => IsLoading(serialId);

    public void CloseAllLoadedUISubView() => CloseAllLoaded();

    /// <summary>Closes a panel, even if it is still loading. Ids that aren't in use are ignored.</summary>
    public void TryCloseUISubView(int serialId, object? userData = null) => TryClose(serialId, userData);
}

public static class UISubViewExtension
{
    /// <summary>Opens a panel that is closed with the scope, if not earlier.</summary>
    public static int OpenUISubView(this Scope scope, UISubViewId id, object? userData = null)
    {
        int serialId = GameEntry.UISubView.OpenUISubView(id, userData);
        scope.OnEnd(() => GameEntry.UISubView.TryCloseUISubView(serialId));
        return serialId;
    }
}
