/*
 * Holds the finished guides in memory and keeps those the server hasn't confirmed in the device's
 * preferences as well. Initialization replaces both collections with the server's reply and the
 * stored list, then sends the stored guides again. GuideSave adds to them during play, and the
 * reply handler in SendFinished takes a guide off the stored list. IsGuidePlayed looks only in
 * memory, so a guide counts as finished before the server confirms it.
 */
using GameExpand;

namespace Vantry.Game;

// Which guides the player has finished. The server stores them; unconfirmed ones are sent again at the next login.
public partial class Guides
{
    private readonly HashSet<GuideID> m_Cache = [];
    private readonly List<GuideID> m_CacheNoSave = [];

    /// <summary>
    /// Built at each access from the current user id, so users on one device have separate lists.
    /// </summary>
    private static string PendingKey => $"GuideCacheKey{UserDataManager.Instance.GetUserId()}";

    public void Initialization(Action onComplete) =>
        Scope.Ask(
            new C_GET_BEGINNER_GUIDE_INFO(),
            (S_GET_BEGINNER_GUIDE_INFO reply) =>
            {
                m_Cache.Clear();
                m_Cache.UnionWith(reply.ProcessList.Select(static finished => (GuideID)finished.ParagraphId));
                m_CacheNoSave.Clear();
                foreach (string id in DataFolder.Preferences.GetString(PendingKey).Split(',', StringSplitOptions.RemoveEmptyEntries))
                {
                    // TryParse accepts any number in range, so IsDefined is needed to drop ids the
                    // enum lacks.
                    if (Enum.TryParse(id, out GuideID guide) && Enum.IsDefined(guide) && !m_CacheNoSave.Contains(guide))
                    {
                        m_CacheNoSave.Add(guide);
                    }
                }

                mergeTipTimes = 0;
                OnProgressKnown();
                // Counted before sending, because replies shrink the list. With two stored guides
                // it goes 2, 1, 0, and only the second answer runs onComplete.
                int unsavedCount = m_CacheNoSave.Count;
                foreach (var guide in m_CacheNoSave.ToArray())
                {
                    m_Cache.Add(guide);
                    SendFinished(guide, OnSaved);
                }

                if (unsavedCount == 0)
                {
                    onComplete();
                }

                void OnSaved()
                {
                    if (--unsavedCount == 0)
                    {
                        onComplete();
                    }
                }
            },
            onComplete
        );

    public bool IsGuidePlayed(GuideID guide) => m_Cache.Contains(guide);

    /// <summary>Marks a guide as finished, together with the one that has led to it.</summary>
    public void GuideSave(GuideID guide, GuideID front)
    {
        if (m_Cache.Add(guide))
        {
            m_CacheNoSave.Add(guide);
            // Stored before sending, so the guide isn't forgotten if the game ends before the
            // reply.
            SavePending();
            SendFinished(guide);
        }

        // Walks back through FrontID until a guide is already in m_Cache, which also ends a
        // circular chain.
        for (; front != GuideID.None && m_Cache.Add(front); front = GetConfig(front)?.FrontID ?? GuideID.None)
        {
            SendFinished(front);
            GameEntry.UIPopupMgr.RemovePopup(front);
        }
    }

    /// <summary>Called when the server has said which guides are finished.</summary>
    protected abstract void OnProgressKnown();

    private void SendFinished(GuideID guide, Action? onDone = null) =>
        Scope.Ask(
            new C_SET_BEGINNER_GUIDE { ParagraphId = (int)guide },
            (S_SET_BEGINNER_GUIDE reply) =>
            {
                if (m_CacheNoSave.Remove((GuideID)reply.ParagraphId))
                {
                    SavePending();
                }

                onDone?.Invoke();
            },
            onDone
        );

    private void SavePending() => DataFolder.Preferences.Set(PendingKey, string.Join(',', m_CacheNoSave.Select(static id => (int)id)));
}
