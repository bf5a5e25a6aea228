namespace Vantry.Game;

/// <summary>A form that wants to open by itself.</summary>
/// <param name="ChildTypeId">Tells pop-ups of one form apart; 0 for none.</param>
/// <param name="MapId">Where it may open; 0 for anywhere.</param>
public sealed record UIPopupParams(UIFormId FormId, int ChildTypeId = 0, int MapId = 0);

/// <summary>Opens forms that want to open by themselves one after another, while the player isn't busy with another form.</summary>
public sealed class UIPopupMgr : FrameworkComponent
{
    private readonly List<(UIPopupParams Popup, DRUIForm Row, object? UserData)> m_PopupQueue = [];

    public UIPopupParams? CurrentUIPopupParams { get; private set; }
    public bool CanPopup { get; private set; }

    public void AddPopup(UIPopupParams popup, object? userData = null)
    {
        // What can't open would block all others.
        if (GameEntry.ConfigTable.Tables.DTUIForm.GetById((int)popup.FormId) is not { } row || !CanAddPopup(popup))
        {
            return;
        }
        int place = m_PopupQueue.FindIndex(each => Key(each.Row, each.Popup).CompareTo(Key(row, popup)) >= 0);
        m_PopupQueue.Insert(place < 0 ? m_PopupQueue.Count : place, (popup, row, userData));
        TryShowNextPopup();
    }

    /// <summary>A guide that wants to begin.</summary>
    public void AddPopup(GuideID guideID) => GuideManager.Instance.ShowGuide(guideID);

    public bool CanAddPopup(UIPopupParams popup) => popup.ChildTypeId == 0 || !m_PopupQueue.Exists(each => each.Popup.FormId == popup.FormId && each.Popup.ChildTypeId == popup.ChildTypeId);

    public void TryShowNextPopup()
    {
        if (!CanPopup || CurrentUIPopupParams != null)
        {
            return;
        }
        int next = m_PopupQueue.FindIndex(each => each.Popup.MapId == 0 || each.Popup.MapId == MapMgr.Instance.MapId);
        if (next >= 0)
        {
            var (popup, _, userData) = m_PopupQueue[next];
            CurrentUIPopupParams = popup;
            if (GameEntry.UI.OpenUIForm(popup.FormId, userData) == null)
            {
                m_PopupQueue.RemoveAt(next);
                CurrentUIPopupParams = null;
            }
        }
    }

    /// <summary>Every form that closes says so.</summary>
    public void CloseCurrentPopup(DRUIForm row)
    {
        if (CurrentUIPopupParams is { } current && (int)current.FormId == row.Id)
        {
            // Another one of the same form still waits for its turn.
            m_PopupQueue.RemoveAll(each => ReferenceEquals(each.Popup, current));
            CurrentUIPopupParams = null;
        }
    }

    public void SetPopupStatus(bool canPopup) => CanPopup = canPopup;

    private static (int, int, int) Key(DRUIForm row, UIPopupParams popup) => (row.SlapFaceOrderid, row.Id, popup.ChildTypeId);
}
