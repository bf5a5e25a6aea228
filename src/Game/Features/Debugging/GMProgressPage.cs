namespace Vantry.Game;

/// <summary>The testers' page for guides, tasks, journeys and buildings.</summary>
internal sealed class GMProgressPage : UINode
{
    private readonly InputField GuideInputField;
    private readonly InputField MainTaskMapTypeInputField;
    private readonly InputField MainTaskInputField;
    private readonly InputField TravelMapInputField;
    private readonly InputField TravelLevelInputField;
    private readonly InputField likabilityInputField;
    private readonly InputField m_BuildIdInputField;
    private readonly InputField m_BuildLevelInputField;
    private readonly Check GuideToggle = new(Texts.Translate("关闭引导"));

    public GMProgressPage()
        : base("Progress")
    {
        Add(
            Ui.Column(
                    GMForm.Line(
                        Field(Texts.Translate("引导"), out GuideInputField),
                        GMForm.Button(Texts.Translate("开始"), GuideBtnOnClick)
                    ),
                    GMForm.Line(GuideToggle),
                    GMForm.Line(
                        Field(Texts.Translate("地图"), out MainTaskMapTypeInputField),
                        Field(Texts.Translate("任务"), out MainTaskInputField),
                        GMForm.Button(Texts.Translate("跳转"), MainTaskSkill)
                    ),
                    GMForm.Line(
                        Field(Texts.Translate("旅行地点"), out TravelMapInputField),
                        GMForm.Button(Texts.Translate("解锁"), TravelMapUnLock),
                        GMForm.Button(Texts.Translate("进度"), TravelMapProgress)
                    ),
                    GMForm.Line(
                        Field(Texts.Translate("旅行等级"), out TravelLevelInputField),
                        GMForm.Button(Texts.Translate("设置"), TravelLevelProgress)
                    ),
                    GMForm.Line(
                        Field(Texts.Translate("好感等级"), out likabilityInputField),
                        GMForm.Button(Texts.Translate("设置"), likability).Named("Favor")
                    ),
                    GMForm.Line(
                        Field(Texts.Translate("建筑"), out m_BuildIdInputField),
                        Field(Texts.Translate("等级"), out m_BuildLevelInputField),
                        GMForm.Button(Texts.Translate("升级"), OnBtnBuildLevelUp)
                    ),
                    GMForm.Line(GMForm.Button(Texts.Translate("付款到账"), PaymentManager.Instance.TestDelayPay))
                )
                .Stretched()
        );
        GuideToggle.Changed += static isOn => GuideManager.Instance.closeGuide = isOn;
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        GuideToggle.SetSilently(GuideManager.Instance.closeGuide);
    }

    private static InputField Field(string hint, out InputField field) => new InputField(hint).As(out field, hint).Flexible();

    private void GuideBtnOnClick()
    {
        if (GMForm.TryRead(GuideInputField, out int guide))
        {
            GameEntry.UIPopupMgr.AddPopup((GuideID)guide);
        }
        else
        {
            Log.Error("请输入正确引导ID");
        }
    }

    private void MainTaskSkill()
    {
        if (GMForm.TryRead(MainTaskMapTypeInputField, out int mapType) && GMForm.TryRead(MainTaskInputField, out int taskId))
        {
            GMManager.C_GM_JUMP_CHAPTER_TASK(mapType, taskId);
        }
    }

    private void TravelMapUnLock() => ChangeDestination(GMManager.UnlockDestination);

    private void TravelMapProgress() => ChangeDestination(GMManager.ProgressDestination);

    private void ChangeDestination(int type)
    {
        if (GMForm.TryRead(TravelMapInputField, out int destinationId))
        {
            GMManager.C_GM_UNLOCK_TRAVEL_DESTINATION(destinationId, type);
        }
    }

    private void TravelLevelProgress()
    {
        if (GMForm.TryRead(TravelLevelInputField, out int level))
        {
            GMManager.C_GM_SAVE_TRAVEL_LEVEL(level);
        }
    }

    private void likability()
    {
        if (GMForm.TryRead(likabilityInputField, out int level))
        {
            GMManager.C_GM_SAVE_FAVOR_LEVEL(level);
        }
    }

    private void OnBtnBuildLevelUp()
    {
        if (!GMForm.TryRead(m_BuildIdInputField, out int configId))
        {
            return;
        }

        if (BuildingMgr.Instance.GetBuildingInfo(configId) is not { } building)
        {
            TipsForm.ShowMessage(
                GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(configId) is { } row
                    ? Texts.Translate("玩家未获得建筑 {0} ", row.Name)
                    : Texts.Translate("建筑表不存在配置id为 {0} 的数据", configId)
            );
        }
        else if (GMForm.TryRead(m_BuildLevelInputField, out int level))
        {
            if (level <= building.Level)
            {
                TipsForm.ShowMessage(Texts.Translate("设置的建筑等级要大于当前等级"));
            }
            else if (level > building.BuildDef.MaxLevel)
            {
                TipsForm.ShowMessage(Texts.Translate("设置的建筑等级不能大于等级上限"));
            }
            else
            {
                GMManager.C_GM_UP_LEVEL_HOME_BUILD(building.ItemId, level);
            }
        }
    }
}
