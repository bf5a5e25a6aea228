/*
 * Shows which keys the player has, lets new ones turn in their keyholes and opens the stages when
 * none is missing. OnOpen notes whether a key is new, builds the keys and delays the rewards until
 * the turning is over. Meanwhile clickMask covers the page and also tells the key event not to
 * rebuild the keys. Rewards wait in m_Gains, which ShowGains empties, so that they are shown once,
 * whether the delay ends or the form closes first.
 */
namespace Vantry.Game;

/// <summary>The door to the stages, which is opened with four keys.</summary>
public sealed class GameLevelUnlockForm : UGuiForm
{
    private const float c_KeyTurnSeconds = 0.8f;
    private const float c_GrowSeconds = 0.3f;
    /// <summary>
    /// Has to outlast the turning and growing of a key: 0.8 + 0.3 = 1.1 seconds, which leaves 0.2
    /// before the rewards appear.
    /// </summary>
    private const float c_GainsDelaySeconds = 1.3f;

    // The places of the keyholes in the picture.
    private static readonly Vector2[] s_Keyholes = [new(283, 684), new(344, 660), new(405, 660), new(467, 684)];

    private UINode m_Keys = null!;
    private UINode clickMask = null!;
    private TextButton unlockBtnObj = null!;
    private CommonMap.RESOURCE? m_Gains;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("Stage/Door"), Scenery.Evening, 300) { MinHeight = 300, Close = Close };
        page.Scene.With(
            Ui.Glow(760).CenteredAt(375, 520),
            new SpriteView(Sprites.Get("Entrance/PaintedDoor/base"), 3.4f).CenteredAt(375, 800),
            new UINode().As(out m_Keys).Stretched()
        );
        page.SetContent(Ui.Box(0, 84, Ui.BalancedText(Texts.Get("Stage/Door/Desc"), 690, Role.Note).AtAnchor(0.5f, 0.5f)));
        page.SetButtons(Ui.Button(Texts.Get("Stage/Door/Open"), Theme.Go, UnlockOnClick).Costly().As(out unlockBtnObj));
        page.Add(
            new UINode("clickMask") { IsPressTarget = true }
                .As(out clickMask)
                .Stretched()
                .Hidden()
        );
        // The close button lies above the mask, so that the player can leave while a key turns.
        page.CloseButton.SiblingIndex = page.ChildCount - 1;
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        WhileOpen.Subscribe<GetStageKeyEventArgs>(_ =>
        {
            // A key that turns isn't interrupted by the news that it was handed in.
            if (!clickMask.ActiveSelf)
            {
                ShowKeys();
            }
        });
        // This must be read before ShowKeys, which records new keys as shown, so that IsNew is
        // false for them afterwards.
        bool isTurning = Array.Exists(StageRules.Keys, IsNew);
        ShowKeys();
        // The rewards are shown after the key has turned, or when the player has left.
        clickMask.ActiveSelf = isTurning;
        m_Gains = userData as CommonMap.RESOURCE;
        WhileOpen.Delay(isTurning ? c_GainsDelaySeconds : 0, ShowGains);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Keys.DestroyChildren();
        base.OnClose(isShutdown, userData);
        // Gains that are still set mean that the player left before the delay ended.
        if (!isShutdown && m_Gains != null)
        {
            ShowGains();
        }
    }

    private void ShowGains()
    {
        // Lifting the mask makes the page usable again and lets key events rebuild the keys.
        clickMask.ActiveSelf = false;
        var gains = m_Gains;
        m_Gains = null;
        RewardInfoManager.Show(
            gains,
            () =>
            {
                // The callback can come after the form has closed, so the guide is checked only
                // while the form is available and all keys are there.
                if (Available && FindMissingKey() == 0)
                {
                    GuideManager.Instance.CheckGuide(GuideID.Trigger_StageUnlock);
                }
            }
        );
    }

    // Missing keys tell where they can be found.
    private void ShowKeys()
    {
        // All slots are rebuilt from nothing, so a repeated call replaces the keys instead of
        // adding to them.
        m_Keys.DestroyChildren();
        unlockBtnObj.Color = FindMissingKey() == 0 ? Theme.Go : Theme.Off;
        // Keys and s_Keyholes are matched by index, so each key needs a keyhole at the same
        // position.
        for (int i = 0; i < StageRules.Keys.Length; i++)
        {
            int id = StageRules.Keys[i];
            // The slots stand at x = 130, 293, 456 and 619. The outer two are 60 higher than the
            // inner ones, and each name is 84 below its slot.
            float x = 130 + i * 163;
            float y = i is 0 or 3 ? 830 : 890;
            var slot = new Slot(Sprites.Find(UIExtension.GetUIEntityAssetName(id)), 2) { IsUnknown = true };
            slot.Clicked += () => GameEntry.UI.OpenItemAccessForm(id);
            var name = Ui.OutlinedText("???", 24, Theme.Ink).Sized(180, 34).CenteredAt(x, y + 84);
            var key = new SpriteView(Sprites.Get("Entrance/PaintedDoor/key"), 3.4f).CenteredAt(s_Keyholes[i].X, s_Keyholes[i].Y).Hidden();
            m_Keys.With(key, slot.CenteredAt(x, y), name);
            if (!StageChapterMgr.Instance.isGetUnlockItem(id))
            {
                continue;
            }

            if (!IsNew(id))
            {
                ShowKey(slot, name, key, id);
                continue;
            }

            // Each key is shown turning only once.
            SettingManager.SetShowFormUnlockAnima(id);
            // Until the delay ends, the slot stays unknown with "???" as its name and the key
            // stays hidden. The variables belong to this round of the loop, so each new key
            // reveals its own slot.
            slot.Scope.Delay(
                c_KeyTurnSeconds,
                () =>
                {
                    ShowKey(slot, name, key, id);
                    // Slot and key start at 0.4 of their size and grow to full size, overshooting
                    // a little because of OutBack.
                    slot.LocalScale = key.LocalScale = new Vector3(0.4f);
                    slot.ScaleTo(1, c_GrowSeconds).SetEase(Eases.OutBack);
                    key.ScaleTo(1, c_GrowSeconds).SetEase(Eases.OutBack);
                    Effects.PlayInForm("MergeEff", key);
                    PlayUISound(SoundId.HealDrop);
                }
            );
        }
    }

    /// <summary>
    /// New means that the player has the key but its turning hasn't been recorded in the settings.
    /// </summary>
    private static bool IsNew(int key) => StageChapterMgr.Instance.isGetUnlockItem(key) && !SettingManager.isShowFormUnlockAnima(key);

    private static void ShowKey(Slot slot, Text name, SpriteView key, int id)
    {
        slot.IsUnknown = false;
        name.Value = GameResourceMgr.GetResourceName(id);
        key.ActiveSelf = true;
    }

    // 0 if the player has all of them.
    private static int FindMissingKey() => Array.Find(StageRules.Keys, static id => !StageChapterMgr.Instance.isGetUnlockItem(id));

    private void UnlockOnClick()
    {
        // The message counts all missing keys, while the access form opens for the first of them
        // in the order of StageRules.Keys. With only the first of four keys, it says 3 and opens
        // the second.
        if (FindMissingKey() is not 0 and var missing)
        {
            TipsForm.ShowMessage(
                Texts.Get("Stage/Door/Missing", StageRules.Keys.Count(static id => !StageChapterMgr.Instance.isGetUnlockItem(id)))
            );
            GameEntry.UI.OpenItemAccessForm(missing);
            return;
        }

        // The form closes only in the callback, after the chapter selection has been opened, so
        // the door stays until Open calls back.
        StageChapterMgr.Instance.Open(() =>
        {
            GameEntry.UI.OpenUIForm(UIFormId.StageChapterSelectForm);
            Close();
        });
    }
}
