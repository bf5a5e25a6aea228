/*
 * Lets testers clear the board, lift the fog, set the clock and zoom the camera. The buttons hand
 * most of their work to GMManager, while bubbles and zoom also go through BubbleMgr and the camera
 * manager. The clock text is renewed each frame; the time field and the zoom text are filled when
 * the page is enabled, so that they start from current values.
 */
namespace Vantry.Game;

/// <summary>The testers' page for the board, the clock and the camera.</summary>
internal sealed class GMIslandPage : UINode
{
    /// <summary>
    /// Must stay equal to the pattern in GMManager.GetTimeStamp, or the time that this page fills
    /// in could not be read back.
    /// </summary>
    private const string c_TimePattern = "yyyy-MM-dd HH:mm:ss";

    private readonly InputField NeedChangeTime;
    private readonly InputField NeedChangeCameraZoomValue;
    private readonly Text CurrentTime;
    private readonly Text CurrentCameraZoomValue;

    public GMIslandPage()
        : base("Island")
    {
        Add(
            Ui.Column(
                    GMForm.Line(
                        GMForm.Button(Texts.Get("UI/GM/ClearBoard"), OnBtnIslands).Flexible(),
                        GMForm.Button(Texts.Get("UI/GM/ClearElves"), OnBtnElf).Flexible()
                    ),
                    GMForm.Line(
                        GMForm.Button(Texts.Get("UI/GM/ClearBubbles"), ClearPop).Flexible(),
                        GMForm.Button(Texts.Get("UI/GM/OpenBubbles"), BtnClickPop).Flexible()
                    ),
                    GMForm.Line(GMForm.Button(Texts.Get("UI/GM/LiftFog"), BtnClearAllTile).Flexible()),
                    GMForm.Line(Ui.Text().As(out CurrentTime).Flexible(), GMForm.Button(Texts.Get("Common/Btn/Copy"), OnBtnCopyTime)),
                    GMForm.Line(
                        new InputField(c_TimePattern).As(out NeedChangeTime).Flexible(),
                        GMForm.Button(Texts.Get("UI/GM/SetTime"), () => OnBtnChangeTime(GMManager.SetTime))
                    ),
                    GMForm.Line(GMForm.Button(Texts.Get("UI/GM/RealTime"), () => OnBtnChangeTime(GMManager.ResetTime)).Flexible()),
                    GMForm.Line(
                        Ui.Text().As(out CurrentCameraZoomValue).Flexible(),
                        new InputField().As(out NeedChangeCameraZoomValue).Flexible(),
                        GMForm.Button(Texts.Get("UI/GM/Zoom"), OnBtnChangeCameraZoomValue)
                    )
                )
                .Stretched()
        );
        // Runs in the scope of the text itself, so the clock needs no update call from the page.
        CurrentTime.Scope.EachFrame(() => CurrentTime.Value = Now);
    }

    private static string Now => TimeUtility.GetClientCurrentDate().ToString(c_TimePattern, CultureInfo.InvariantCulture);

    protected override void OnEnable()
    {
        base.OnEnable();
        // Gives the tester a valid time to edit, and replaces what was typed before.
        NeedChangeTime.Value = Now;
        UpdateCameraItemUI();
    }

    private static void OnBtnIslands() => GMManager.C_GM_CLEAN(GMManager.CleanIslands);

    private static void OnBtnElf() => GMManager.C_GM_CLEAN(GMManager.CleanElves);

    private static void BtnClearAllTile() => GMManager.C_GM_UNLOCK_FOG();

    /// <summary>
    /// Removes the bubbles from BubbleMgr as well as through the clean command. The message follows
    /// at once and does not depend on a result.
    /// </summary>
    private static void ClearPop()
    {
        BubbleMgr.Instance.RemoveAllBubble();
        GMManager.C_GM_CLEAN(GMManager.CleanBubbles);
        TipsForm.ShowMessage(Texts.Get("Tips/GM/Success"));
    }

    private static void BtnClickPop()
    {
        // Opening needs a tile without an occupant for each bubble: with 5 bubbles, 5 such tiles
        // are enough, but 4 lead to the message.
        if (TileMgr.Instance.LivingTiles.Count(static tile => tile.Occupant == null) >= BubbleMgr.Instance.BubbleCount)
        {
            BubbleMgr.Instance.OpenAllBubble();
        }
        else
        {
            TipsForm.ShowMessage(Texts.Get("Tips/NoEmptyTile"));
        }
    }

    /// <summary>
    /// Only SetTime reads the field; ResetTime passes 0 as the time. The cast drops fractions of a
    /// second.
    /// </summary>
    private void OnBtnChangeTime(int type) =>
        GMManager.C_GM_TIME(type, type == GMManager.SetTime ? (int)GMManager.GetTimeStamp(NeedChangeTime.Value) : 0);

    private void OnBtnCopyTime() =>
        CommonUtility.SetClipboardData(CurrentTime.Value, static () => TipsForm.ShowMessage(Texts.Get("UI/UserInfo/Tip/IDCopy")));

    private void OnBtnChangeCameraZoomValue()
    {
        // TryParse also accepts "NaN" and "Infinity", so IsFinite keeps these from the camera. The
        // decimal sign is a point in every language: "1.5" is one and a half.
        if (float.TryParse(NeedChangeCameraZoomValue.Value, CultureInfo.InvariantCulture, out float zoom) && float.IsFinite(zoom))
        {
            GameEntry.CameraManager.ChangeZoomValue(zoom);
            // Reads the zoom back from the camera manager, so the text shows the value held there
            // and not the typed one.
            UpdateCameraItemUI();
        }
    }

    private void UpdateCameraItemUI() =>
        CurrentCameraZoomValue.Value = GameEntry.CameraManager.ZoomValue.ToString(CultureInfo.InvariantCulture);
}
